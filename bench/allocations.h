#pragma once

#include <cstdint>

extern std::int64_t allocations; // since the start of the program
