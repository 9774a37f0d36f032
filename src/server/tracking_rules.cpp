/*
 * Takes in batches of play events and answers a request for geographic data with a constant
 * record. Rules::add calls isWhole before the handler, so uploadEvents sees just batches whose
 * events have a readable head. It stores the events in World's tracks, notes which devices have
 * described themselves and gives each device a player id.
 */
#include "server/rules.h"

#include <algorithm>

namespace server {

namespace {

constexpr std::size_t MOST_EVENTS = 100;
constexpr int DEVICE_EVENT = 6;

struct DeviceInfo {
    std::string deviceId, countryCode, deviceType, osVersion, platform;
    template <class J> void json(J& j) {
        j("deviceId", deviceId), j("countryCode", countryCode), j("deviceType", deviceType);
        j("osVersion", osVersion), j("platform", platform);
    }
};
struct EventHead {
    int type = 0;
    std::string guid;
    template <class J> void json(J& j) { j("type", type), j("guid", guid); }
};
struct Batch { // its members stand beside the signature, not below `data`
    int t = 0;
    std::string s;
    std::vector<RawJson> events;
    DeviceInfo deviceInfo;
    template <class J> void json(J& j) { j("t", t), j("s", s), j("events", events), j("deviceInfo", deviceInfo); }
    bool isWhole() const;
};
// One event with type 0, an empty guid or an unreadable head refuses the whole batch, as does a
// batch of none or of more than MOST_EVENTS.
bool Batch::isWhole() const {
    const auto isEvent = [](const RawJson& event) {
        EventHead head;
        return !readJson(event.text, head) && head.type && !head.guid.empty();
    };
    return !events.empty() && events.size() <= MOST_EVENTS && std::ranges::all_of(events, isEvent);
}
struct BatchReply {
    std::string status = "success";
    bool unknownDevice = false;
    int playerId = 0;
    template <class J> void json(J& j) { j("status", status), j("unknownDevice", unknownDevice), j("playerId", playerId); }
};
BatchReply uploadEvents(World& world, const Batch& batch) {
    Tracks& tracks = world.tracks;
    const std::string& device = batch.deviceInfo.deviceId;
    for (const RawJson& event : batch.events) {
        EventHead head;
        readJson(event.text, head);
        // A guid that comes again overwrites its event, so a repeated batch adds nothing twice.
        tracks.events[head.guid] = event;
        if (head.type == DEVICE_EVENT) tracks.describedDevices.insert(device);
    }
    // try_emplace leaves the id of a known device alone. A new one gets the number of devices so
    // far plus one, so the third gets 3; ids stay distinct as long as no entry is erased.
    const int playerId = tracks.playerIds.try_emplace(device, static_cast<int>(tracks.playerIds.size()) + 1).first->second;
    // Looked up after the loop, so a device event in this very batch already counts, as does one
    // from an earlier batch.
    return {.unknownDevice = !tracks.describedDevices.contains(device), .playerId = playerId};
}

struct GeoData { // of the address that a request comes from
    template <class J> void json(J& j) {
        j("status", std::string("success")), j("country", std::string("Germany")), j("countryCode", std::string("DE"));
        j("city", std::string("Berlin")), j("timezone", std::string("Europe/Berlin")), j("query", std::string("203.0.113.7"));
    }
};
GeoData geoData(World&, const Nothing&) { return {}; }

}

void Rules::addTracks() {
    add("uploadEvents", uploadEvents);
    add("json", geoData);
}

}
