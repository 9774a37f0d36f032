/*
 * Fires onSync either at a steady interval or when a new session begins.
 * NewSessionSyncTriggerPoint passes pauses and returns on to a SessionTriggerPoint, which measures
 * the break and reports back through its own event.
 */
#include "net/sync_triggers.h"
#include "core/application_constants.h"
#include "core/session.h"
#include "core/time_utils.h"

namespace {
constexpr std::string_view SYNC_TIMER_KEY = "SYNC_TIMER";
}

SyncTriggerPoint::SyncTriggerPoint(int updateTriggerTime, ITimerManager& timerManager)
    : timerToSync(timerManager.scheduleTimer(SYNC_TIMER_KEY, updateTriggerTime)) {
    timerToSync->onExpire.add(this, [this] {
        // Listeners run first; the timer is rewound for the next round only after they return.
        onSync();
        timerToSync->rewind();
    });
}

SessionTriggerPoint::SessionTriggerPoint(float timeToStartNewSession)
    : timeStampProvider(TimeUtils::getUnixTimestamp), timeToStartNewSession(timeToStartNewSession) {}

void SessionTriggerPoint::onApplicationLaunched() {
    if (!applicationSuspent) onNewSession();
}
void SessionTriggerPoint::onApplicationSuspent() {
    applicationSuspent = true;
    lastSuspensionTimestamp = timeStampProvider();
}
void SessionTriggerPoint::onApplicationBecameActive() {
    applicationSuspent = false;
    // The limit itself counts: with a limit of 60 seconds, leaving at 1000 and returning at 1060
    // is a new session, returning at 1059 is not.
    if (static_cast<float>(timeStampProvider() - lastSuspensionTimestamp) >= timeToStartNewSession) onNewSession();
}

void NewSessionSyncTriggerPoint::created() {
    sessionTriggerPoint.emplace(ApplicationConstants::TIME_TO_START_NEW_SESSION);
    // Must be assigned before the launch call below, which fires at once.
    sessionTriggerPoint->assignOnComplete([this] { onSync(); });
    sessionTriggerPoint->onApplicationLaunched();
}

void NewSessionSyncTriggerPoint::paused(bool isPause) {
    const GameSession* session = GameSession::Instance();
    if (!session || !session->isAuthProcessComplete()) return;
    isPause ? sessionTriggerPoint->onApplicationSuspent() : sessionTriggerPoint->onApplicationBecameActive();
}
