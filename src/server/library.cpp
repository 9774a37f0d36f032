/*
 * Stores documents by name and levels by number and version, with a later arrival replacing the
 * one under its key.
 */
#include "server/library.h"
#include "core/base_config.h"

#include <algorithm>
#include <tuple>

namespace server {

bool Library::addDocument(const std::string& text) {
    BaseConfig header;
    if (readJson(text, header) || header.name.empty()) return false;
    documents[header.name] = {header.version, {text}};
    return true;
}

void Library::addLevel(StoredLevel level) {
    const auto key = [](const StoredLevel& stored) { return std::tuple(stored.level, stored.version); };
    // The sorted order must hold: getLevel searches backwards and relies on meeting the highest
    // version first.
    const auto place = std::ranges::lower_bound(levels, key(level), {}, key);
    if (place != levels.end() && key(*place) == key(level))
        *place = std::move(level);
    else
        levels.insert(place, std::move(level));
}

}
