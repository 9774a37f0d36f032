/*
 * Reads the clock as whole seconds and turns durations into text by integer division.
 */
#include "core/time_utils.h"
#include "engine/services.h"
#include "engine/text.h"

#include <algorithm>

namespace {
std::string twoDigits(int number) { return concat(number < 10 ? "0" : "", number); }
}

int TimeUtils::getUnixTimestamp() { return static_cast<int>(std::clamp<std::int64_t>(engine().clock.unixTime(), 0, INT32_MAX)); }

std::string TimeUtils::formatHMMSS(int seconds) {
    return concat(seconds / 3600, ':', twoDigits(seconds / 60 % 60), ':', twoDigits(seconds % 60));
}
// From 36000 seconds, ten hours, the hours have two digits by themselves: 35999 gives 09:59:59 and
// 36000 gives 10:00:00.
std::string TimeUtils::formatHHMMSS(int seconds) { return concat(seconds < 36000 ? "0" : "", formatHMMSS(seconds)); }
std::string TimeUtils::formatMMSS(int seconds) { return concat(twoDigits(seconds / 60), ':', twoDigits(seconds % 60)); }
