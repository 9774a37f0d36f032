#pragma once

#include <string_view>

[[noreturn]] void fail(std::string_view sentence); // a fault of the program itself: logged, then thrown
void endAtFaults();                                // from now on they end the program where they are, so that its stack tells it
