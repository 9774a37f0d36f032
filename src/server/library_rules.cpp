/*
 * Answers requests for documents, levels and offers out of World's library, and takes in uploaded
 * levels. addLibrary ties each command name to its handler, which gets a request that Rules::add
 * has already read and checked. Whatever a handler returns becomes a Reply, with its data written
 * as JSON at once. uploadLevel stamps a level with the server's time, and getLevels compares that
 * stamp with the one the client sends.
 */
#include "server/rules.h"

#include <algorithm>

namespace server {

namespace {

struct GetConfigs {
    struct Held {
        std::string name;
        int version = 0;
        template <class J> void json(J& j) { j("name", name), j("version", version); }
    };
    std::vector<Held> configs;
    template <class J> void json(J& j) { j("configs", configs); }
};
struct Configs {
    std::vector<RawJson> configs;
    template <class J> void json(J& j) { j("configs", configs); }
};
Reply getConfigs(World& world, const GetConfigs& asked) {
    Configs newer;
    for (const auto& [name, document] : world.library.documents) {
        const auto held = std::ranges::find(asked.configs, name, &GetConfigs::Held::name);
        // A document goes out whole if the client doesn't name it or holds a lower version; an
        // equal or higher version is left out.
        if (held == asked.configs.end() || held->version < document.version) newer.configs.push_back(document.whole);
    }
    return newer;
}

constexpr int LEVELS_A_PAGE = 200;

struct GetLevels {
    int timestamp = 0, page = 0, limit = 0, level = 0, maxLevel = 0;
    template <class J> void json(J& j) {
        j("timestamp", timestamp), j("page", page), j("limit", limit), j("level", level), j("maxLevel", maxLevel);
    }
};
struct Levels {
    std::vector<StoredLevel> rows;
    int count = 0, page = 0, limit = 0;
    template <class J> void json(J& j) { j("rows", rows), j("count", count), j("page", page), j("limit", limit); }
};
Reply getLevels(World& world, const GetLevels& asked) {
    std::vector<StoredLevel> wanted;
    std::ranges::copy_if(world.library.levels, std::back_inserter(wanted), [&](const StoredLevel& stored) {
        // maxLevel limits both cases. With timestamp 1000, level 50 and maxLevel 80, level 40
        // stamped 900 stays out, while 40 stamped 1100 and 60 stamped 900 are sent.
        return stored.level <= asked.maxLevel && (stored.timestamp > asked.timestamp || stored.level > asked.level);
    });
    // Counts the matches of all pages, not just the rows sent.
    const int count = static_cast<int>(wanted.size());
    const int limit = asked.limit > 0 ? asked.limit : LEVELS_A_PAGE, page = std::max(asked.page, 1);
    // Multiplied in 64 bits, as both factors come from the client. Of 450 matches at 200 a page,
    // page 3 is 400 to 450; page 4 would begin at 600, is cut to 450 and so comes out empty.
    const auto from = std::min<std::int64_t>(std::int64_t{page - 1} * limit, count);
    const auto to = std::min<std::int64_t>(from + limit, count);
    return Levels{{wanted.begin() + from, wanted.begin() + to}, count, page, limit};
}

struct GetLevel {
    int level = 0;
    std::optional<int> version;
    template <class J> void json(J& j) { j("level", level), j("version", version, OMIT_EMPTY); }
};
// Refers to the library's own level without a copy, which works because Reply writes it out before
// the handler returns.
struct OneLevel {
    const StoredLevel& stored;
    template <class J> void json(J& j) {
        j("level", stored.level), j("version", stored.version), j("data", stored.data), j("timestamp", stored.timestamp);
    }
};
Reply getLevel(World& world, const GetLevel& asked) { // without a version: the newest
    const auto& levels = world.library.levels;
    const auto isIt = [&](const StoredLevel& stored) {
        // Without a version the level's own stands in, so the comparison holds for each version.
        return stored.level == asked.level && stored.version == asked.version.value_or(stored.version);
    };
    const auto found = std::find_if(levels.rbegin(), levels.rend(), isIt);
    if (found == levels.rend()) return StatusCode::DATA_NOT_FOUND;
    return OneLevel{*found};
}

struct UploadLevel {
    int level = 0, version = 0;
    RawJson data{"{}"};
    template <class J> void json(J& j) { j("level", level), j("version", version), j("data", data, WholeRecord{}); }
};
struct Timestamp {
    int timestamp = 0;
    template <class J> void json(J& j) { j("timestamp", timestamp); }
};
Reply uploadLevel(World& world, const UploadLevel& asked) {
    const int now = static_cast<int>(world.now);
    world.library.addLevel({asked.data, asked.level, asked.version, now});
    return Timestamp{now};
}

struct OfferState {
    bool available = false;
    int expirationTime = 0;
    template <class J> void json(J& j) { j("available", available), j("expirationTime", expirationTime); }
};
Reply offer(const World& world, const std::string& name) {
    const auto offer = world.library.offers.find(name);
    // An offer that is unknown, switched off or over gets the same successful reply: not
    // available, with 0.
    if (offer == world.library.offers.end() || !offer->second.isAvailable || offer->second.ends <= world.now) return OfferState{};
    // The time left, not the moment of the end: ends 1500 at now 900 gives 600.
    return OfferState{true, static_cast<int>(offer->second.ends - world.now)};
}
Reply getStarterPack(World& world, const FromDevice&) { return offer(world, "starterPack"); }
Reply getWeeklyOffer(World& world, const FromDevice&) { return offer(world, "weeklyOffer"); }

}

void Rules::addLibrary() {
    add("getConfigs", getConfigs);
    add("getLevels", getLevels);
    add("getLevel", getLevel);
    add("uploadLevel", uploadLevel);
    add("getStarterPack", getStarterPack);
    add("getWeeklyOffer", getWeeklyOffer);
}

}
