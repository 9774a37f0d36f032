#pragma once

#include <string_view>

[[noreturn]] void fail(std::string_view sentence); // a fault of the program itself: logged, then thrown
