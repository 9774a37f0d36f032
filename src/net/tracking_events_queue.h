// The events that the tracking server doesn't have yet. Each waits as the text it will be sent as: what it was made from goes
// on counting.
#pragma once

#include "core/date_time.h"

#include <vector>

class TrackingEventsQueue {
public:
    template <class Event> void add(const Event& event) { events.push_back({event.guid, event.date, {writeJson(event)}}); }
    void add(const JsonValue& stored); // as `add` or `save` wrote it; anything else is left out
    bool has(std::string_view guid) const;

    bool hasBatch() const { return !events.empty() && sent.empty(); } // one at a time
    std::vector<RawJson> takeBatch();                                 // the oldest
    void endBatch(bool hasArrived);                                   // otherwise it comes again

    void load(const JsonValue& list);
    std::string save() const;

private:
    struct Event {
        std::string guid;
        DateTime date;
        RawJson text;
    };
    std::vector<Event> events;     // in the order in which they came
    std::vector<std::string> sent; // the batch on its way, by guid
};
