/*
 * Stamps a tracking event with a new guid and the current time when it is made, and writes the
 * fields that all events share ahead of their own.
 */
#include "net/tracking_events.h"
#include "core/application_constants.h"
#include "engine/binary.h"
#include "engine/names.h"
#include "engine/services.h"

TrackingEvent::TrackingEvent(TrackingEventType type, int sessionId)
    : type(type), sessionId(sessionId), guid(newIdentifier()), date(DateTime::now()) {}

void TrackingEvent::json(JsonWriter& j) const {
    j("type", type), j("date", date), j("sessionId", sessionId), j("guid", guid);
    j("commit", std::string(ApplicationConstants::GIT_COMMIT)), j("appVersion", engine().device.appVersion);
    j("environment", std::string(nameOf(ApplicationConstants::ENV)));
}
