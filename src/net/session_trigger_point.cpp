/*
 * Notes the time when the app is paused and, on return, fires onSync if the break was long enough;
 * neither happens until sign-in is complete.
 */
#include "net/session_trigger_point.h"
#include "core/application_constants.h"
#include "core/session.h"
#include "core/time_utils.h"

void SessionTriggerPoint::onApplicationSuspent() { lastSuspensionTimestamp = TimeUtils::getUnixTimestamp(); }

bool SessionTriggerPoint::isNewSession() const {
    // Before the first noted pause the timestamp is 0, so the whole Unix time counts as the break.
    const int secondsAway = TimeUtils::getUnixTimestamp() - lastSuspensionTimestamp;
    return static_cast<float>(secondsAway) >= ApplicationConstants::TIME_TO_START_NEW_SESSION;
}

void NewSessionSyncTriggerPoint::paused(bool isPause) {
    const GameSession* session = GameSession::Instance();
    if (!session || !session->isAuthProcessComplete()) return;
    if (isPause)
        sessionTriggerPoint.onApplicationSuspent();
    else if (sessionTriggerPoint.isNewSession())
        onSync();
}
