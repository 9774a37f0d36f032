// Tells the tracking server what happens in the game, over kills and time offline.
#pragma once

#include "core/application_constants.h"
#include "engine/object.h"
#include "net/sync_triggers.h"
#include "net/tracking_events.h"
#include "net/tracking_events_queue.h"

#include <functional>
#include <map>

struct HttpReply;

class TrackingSystem : public Component, public ITrackingSystem {
public:
    void Invoke(Tracking type, const TrackingParam& value) override;
    bool isLevelStarted() const override { return state.levelData.levelStarted; }
    void resetData() override; // what waits to be sent stays

    static constexpr int getEventSendInterval(Environment environment) { // seconds after the last reply
        return environment == Environment::LIVE ? 300 : 3;
    }

protected:
    void created() override;
    void update(float seconds) override;
    void paused(bool isPause) override;
    void quitting() override;

private:
    void onAuthProcessCompleted();
    void updateGeoData(std::function<void(bool isFound)> done);

    // The app is left, returned to, or killed in between
    void checkSession();
    void leaveLevel();
    void returnToLevel();
    void reportLevelOfKilledApp();
    void prepareDeferredCoinsGainedEvent();

    // What a trigger sends
    void sendLevelEvent(LevelStatus status);
    void sendInstall();
    void sendPurchase();
    void sendCoinsSpent();
    void sendCoinsGained();
    LevelID level() const { return {state.session.maxLevelPerSession, state.session.levelVersion}; } // loaded last

    bool isReadyToSend() const;
    void upload();
    void onUploaded(const HttpReply& reply);

    void load();
    void SaveData() const;

    TrackingContainer state;
    bool isStateKept = false; // triggers change it
    TrackingEventsQueue events;
    std::map<std::string, RawJson> deferredEvents; // by the names of their types; for the next start

    SessionTriggerPoint sessionTriggerPoint{ApplicationConstants::TIME_TO_START_NEW_SESSION};
    CoinsGainedTriggerPoint coinsGainedTriggerPoint;
    bool isGeoDataChecked = false, hasConnection = false;
    std::int64_t sendTimestamp = 0; // of the last reply, in ticks
};
