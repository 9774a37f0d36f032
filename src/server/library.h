// What the server hands out to everybody: documents, levels, offers.
#pragma once

#include "engine/json.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace server {

struct StoredDocument {
    int version = 0;
    RawJson whole;
};

struct StoredLevel {
    RawJson data;
    int level = 0, version = 0, timestamp = 0;
    template <class J> void json(J& j) { j("data", data), j("level", level), j("version", version), j("timestamp", timestamp); }
};

struct Offer {
    bool isAvailable = false;
    std::int64_t ends = 0;
};

struct Library {
    std::map<std::string, StoredDocument> documents; // by name
    std::vector<StoredLevel> levels;                 // by number, then version
    std::map<std::string, Offer> offers;             // starterPack, weeklyOffer
    bool addDocument(const std::string& text);       // false: it has no name
    void addLevel(StoredLevel level);                // in place of the one of its number and version
};

}
