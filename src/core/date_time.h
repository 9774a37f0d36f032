#pragma once

#include "engine/json.h"

#include <cstdint>
#include <string>

// A moment as the device's own clock shows it. Its text is 2023-11-14T23:13:20.5+01:00.
struct DateTime {
    std::int64_t utcTicks = 0; // 100 ns since the year 1
    std::int64_t offset = 0;   // likewise, what local time is ahead

    static DateTime now();
    static DateTime fromUnixTime(std::int64_t seconds);
    std::string text() const;
    bool read(std::string_view text); // false: it is no such text, and nothing has changed

    bool operator==(const DateTime&) const = default;
};

template <> struct JsonForm<DateTime> {
    static void read(const JsonValue& from, DateTime& into) {
        if (from.kind() == JsonKind::NONE || into.read(from.text())) return;
        from.fault("a date is expected, as 2023-11-14T23:13:20+01:00");
    }
    static void write(JsonWriter& to, const DateTime& moment) { to.text(moment.text()); }
};
