// How much of a thing a profile or a document speaks of. They may come from anywhere: what they give must not take anything away,
// and sums must not overflow.
#pragma once

#include "engine/json.h"

#include <algorithm>

struct Amount {
    static constexpr int MOST = 1'000'000;
    static int of(std::int64_t value) { return static_cast<int>(std::clamp<std::int64_t>(value, 0, MOST)); }
    static void read(const JsonValue& from, int& into) { into = of(from.as<std::int64_t>(into)); }
    static void write(JsonWriter& to, int value) { to.number(std::int64_t{value}); }
};
