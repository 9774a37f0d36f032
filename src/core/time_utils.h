#pragma once

#include <string>

namespace TimeUtils {
int getUnixTimestamp(); // whole seconds, UTC; a clock that was set beyond 2038 stands still there

// Countdowns: 3725 seconds are 1:02:05 and 01:02:05; days count as hours.
std::string formatHMMSS(int seconds);
std::string formatHHMMSS(int seconds);
std::string formatMMSS(int seconds); // hours count as minutes: 120:00
}
