// A new session begins when the player comes back after a real break: then things are asked of the server anew.
#pragma once

#include "engine/event.h"
#include "engine/object.h"

class SessionTriggerPoint {
public:
    void onApplicationSuspent();
    bool isNewSession() const; // for who comes back now

private:
    int lastSuspensionTimestamp = 0;
};

class NewSessionSyncTriggerPoint : public Component {
public:
    Event<void()> onSync;

protected:
    void paused(bool isPause) override; // counts only once the player is signed in

private:
    SessionTriggerPoint sessionTriggerPoint;
};
