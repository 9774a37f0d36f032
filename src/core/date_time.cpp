/*
 * Turns moments into ISO 8601 text and back. Ticks count from the year 1 while std::chrono counts
 * days from 1970, so both directions shift by UNIX_EPOCH. utcTicks stays in UTC: text() adds the
 * offset to show local time, and read() takes it off again.
 */
#include "core/date_time.h"
#include "engine/services.h"

#include <array>
#include <chrono>
#include <cstdio>
#include <cstdlib>

namespace {

constexpr std::int64_t SECOND = 10'000'000, MINUTE = 60 * SECOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
constexpr std::int64_t UNIX_EPOCH = 62'135'596'800 * SECOND;
constexpr int FRACTION_DIGITS = 7;

// The added second keeps the leading zeros: 50'000 ticks give 10050000, then .0050000, then .005.
std::string fraction(std::int64_t ticks) { // of a second, without the zeros at its end
    if (ticks == 0) return {};
    std::string digits = std::to_string(SECOND + ticks);
    digits.front() = '.';
    return digits.substr(0, digits.find_last_not_of('0') + 1);
}

}

DateTime DateTime::now() { return {engine().clock.utcTicks(), engine().clock.localOffset()}; }
// The offset is the one the clock has at the call, not the one that held at the given moment.
DateTime DateTime::fromUnixTime(std::int64_t seconds) { return {UNIX_EPOCH + seconds * SECOND, engine().clock.localOffset()}; }

std::string DateTime::text() const {
    using namespace std::chrono;
    const std::int64_t local = utcTicks + offset, time = local % DAY;
    // With the time of day taken off the division is exact; otherwise days before 1970 would round
    // towards zero, to the day after.
    const year_month_day date = sys_days(days((local - UNIX_EPOCH - time) / DAY));
    std::array<char, 64> begin, end;
    std::snprintf(begin.data(), begin.size(), "%04d-%02u-%02uT%02d:%02d:%02d", static_cast<int>(date.year()),
                  static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()), static_cast<int>(time / HOUR),
                  static_cast<int>(time / MINUTE % 60), static_cast<int>(time / SECOND % 60));
    const std::int64_t ahead = std::abs(offset);
    std::snprintf(end.data(), end.size(), "%c%02d:%02d", offset < 0 ? '-' : '+', static_cast<int>(ahead / HOUR),
                  static_cast<int>(ahead / MINUTE % 60));
    return begin.data() + fraction(time % SECOND) + end.data();
}

bool DateTime::read(std::string_view text) {
    using namespace std::chrono;
    const std::string whole(text);
    int year = 0, hour = 0, minute = 0, second = 0, length = 0;
    unsigned month = 0, day = 0;
    // %n stores how many characters were read and is not counted in the result, hence six.
    if (std::sscanf(whole.c_str(), "%4d-%2u-%2uT%2d:%2d:%2d%n", &year, &month, &day, &hour, &minute, &second, &length) != 6)
        return false;
    const year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    if (!date.ok()) return false;

    std::string_view rest = std::string_view(whole).substr(length);
    std::int64_t ticks = 0;
    if (rest.starts_with('.')) {
        rest.remove_prefix(1);
        std::string digits(rest.substr(0, rest.find_first_not_of("0123456789")));
        rest.remove_prefix(digits.size());
        // Brings the digits to whole ticks: 5 becomes 5000000, and digits after the seventh are
        // cut off.
        digits.resize(FRACTION_DIGITS, '0');
        ticks = std::atoi(digits.c_str());
    }
    int hoursAhead = 0, minutesAhead = 0;
    // An empty rest fails here too, so front() below has a character to look at.
    if (rest != "Z" && std::sscanf(std::string(rest).c_str(), "%*1[+-]%2d:%2d", &hoursAhead, &minutesAhead) != 2) return false;
    offset = (hoursAhead * HOUR + minutesAhead * MINUTE) * (rest.front() == '-' ? -1 : 1);
    // 23:13:20.5+01:00 is stored as 22:13:20.5 UTC with an offset of one hour.
    utcTicks = UNIX_EPOCH + sys_days(date).time_since_epoch().count() * DAY + hour * HOUR + minute * MINUTE + second * SECOND +
               ticks - offset;
    return true;
}
