// The moments at which something is asked of the server anew, and whoever listens does so.
#pragma once

#include "core/app_services.h"
#include "engine/object.h"

#include <functional>

class ISyncTriggerPoint {
public:
    virtual ~ISyncTriggerPoint() = default;
    Event<void()> onSync;
};

class SyncTriggerPoint : public ISyncTriggerPoint, public Tracked { // again and again; there is one for each timer manager
public:
    SyncTriggerPoint(int updateTriggerTime, ITimerManager& timerManager); // seconds

private:
    std::shared_ptr<ITimer> timerToSync;
};

class SessionTriggerPoint { // a new session begins when the player comes back after a real break
public:
    explicit SessionTriggerPoint(float timeToStartNewSession); // seconds away
    void assignOnComplete(std::function<void()> onComplete) { onNewSession.add(std::move(onComplete)); }
    void onApplicationLaunched();
    void onApplicationSuspent();
    void onApplicationBecameActive();
    std::function<int()> timeStampProvider; // Unix time

private:
    Event<void()> onNewSession;
    const float timeToStartNewSession;
    bool applicationSuspent = false;
    int lastSuspensionTimestamp = 0;
};

class NewSessionSyncTriggerPoint : public Component, public ISyncTriggerPoint {
protected:
    void created() override;
    void paused(bool isPause) override; // counts only once the player is signed in

private:
    std::optional<SessionTriggerPoint> sessionTriggerPoint;
};

class CoinsGainedTriggerPoint { // the app is left while a level that was won still pays out
public:
    void assignOnComplete(std::function<void()> onComplete) { onInterrupted.add(std::move(onComplete)); }
    void onWinflowStarted() { isWinflowStarted = true; }
    void onWinflowComplete() { isWinflowStarted = false; }
    void onApplicationSuspent() {
        if (isWinflowStarted) onInterrupted();
    }

private:
    Event<void()> onInterrupted;
    bool isWinflowStarted = false;
};
