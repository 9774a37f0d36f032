/*
 * Keeps events as finished JSON texts until the server has them. takeBatch hands out the oldest
 * and notes their guids in sent; endBatch must follow, as hasBatch stays false until sent is empty
 * again. load and save carry the queue over a restart.
 */
#include "net/tracking_events_queue.h"
#include "engine/names.h"
#include "engine/services.h"
#include "engine/text.h"
#include "net/tracking_events.h"

#include <algorithm>

namespace {

constexpr std::size_t MAX_EVENTS_TO_SEND = 100;

struct EventHead {
    int type = 0;
    std::string guid;
    DateTime date;
    template <class J> void json(J& j) { j("type", type), j("guid", guid), j("date", date); }
};
// Zero is NONE, and a number without a name is no type of this enum.
bool isKnown(int type) { return type > 0 && !nameOf(static_cast<TrackingEventType>(type)).empty(); }

}

void TrackingEventsQueue::add(const JsonValue& stored) {
    if (stored.kind() != JsonKind::RECORD || !stored.find("type") || !stored.find("guid")) return;
    auto head = stored.as<EventHead>();
    if (!isKnown(head.type)) return engine().log.error(concat("Try to deserialize unknown trackinge event type : ", head.type));
    events.push_back({std::move(head.guid), head.date, {std::string(stored.source())}});
}

bool TrackingEventsQueue::has(std::string_view guid) const {
    return std::ranges::find(events, guid, &Event::guid) != events.end();
}

std::vector<RawJson> TrackingEventsQueue::takeBatch() {
    std::vector<const Event*> oldestFirst;
    for (const Event& event : events) oldestFirst.push_back(&event);
    // Events of the same tick keep the order they came in: the pointers go into one vector, where
    // a later event has the higher address.
    std::ranges::sort(oldestFirst, {}, [](const Event* event) { return std::pair(event->date.utcTicks, event); });
    oldestFirst.resize(std::min(oldestFirst.size(), MAX_EVENTS_TO_SEND));

    std::vector<RawJson> batch;
    for (const Event* event : oldestFirst) {
        sent.push_back(event->guid);
        batch.push_back(event->text);
    }
    return batch;
}

void TrackingEventsQueue::endBatch(bool hasArrived) {
    // Matched by guid, so events added while the batch was under way stay.
    if (hasArrived) std::erase_if(events, [this](const Event& event) { return std::ranges::count(sent, event.guid) > 0; });
    sent.clear();
}

void TrackingEventsQueue::load(const JsonValue& list) {
    events.clear();
    for (const JsonValue& stored : list) add(stored);
}

std::string TrackingEventsQueue::save() const {
    JsonWriter list;
    list.beginList();
    for (const Event& event : events) list.write(event.text);
    list.endList();
    return list.take();
}
