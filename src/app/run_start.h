// All that a run depends on besides its touches. A recording begins with it, so that the run can be seen again anywhere.
#pragma once

#include "app/level_start.h"
#include "engine/run.h"
#include "engine/services.h"

#include <memory>

struct RunStart {
    std::string scene, show;
    std::optional<LevelChoice> level;
    std::uint32_t seed = 1;
    TimeOfDay time;
    Vec2 screen, safeFrom, safeSize;
    std::string device, language, locale;
    std::map<std::string, std::string> data, cache; // the player's files by their path in the folder, escaped like addresses
    template <class J> void json(J& j) {
        j("scene", scene), j("show", show), j("level", level, OMIT_EMPTY), j("seed", seed), j("time", time);
        j("width", screen.x), j("height", screen.y), j("safeX", safeFrom.x), j("safeY", safeFrom.y);
        j("safeWidth", safeSize.x), j("safeHeight", safeSize.y);
        j("device", device), j("language", language), j("locale", locale), j("data", data), j("cache", cache);
    }
    void keep(const Services& services); // what the machine and the player's files say now
    std::unique_ptr<Files> files() const;
    void restore(Device& device) const;
};
