#include "warm_memory.h"

#include <malloc.h>

#ifndef M_MMAP_MAX // phones' library has other settings, and refuses these
#define M_MMAP_MAX (-4)
#define M_TRIM_THRESHOLD (-1)
#endif

// The C library asks the system for each large block anew, and returns it when it is freed, unless it is told otherwise.
namespace {
constexpr std::size_t STEP = 4096;      // the system hands out memory in pieces of this size, when they are first used
constexpr std::size_t MARGIN = 1 << 20; // drivers round sizes up
constexpr int USUAL_BLOCKS = 65536, USUALLY_KEPT = 1 << 20;
}

WarmMemory::WarmMemory(std::size_t wanted) : bytes(wanted + MARGIN) {
    mallopt(M_MMAP_MAX, 0);
    memory.reset(std::malloc(bytes));
    mallopt(M_MMAP_MAX, USUAL_BLOCKS);
}

void WarmMemory::use() const {
    auto* const first = static_cast<volatile char*>(memory.get());
    for (std::size_t at = 0; first && at < bytes; at += STEP) first[at] = 0;
}

void WarmMemory::giveBack() {
    if (memory) mallopt(M_TRIM_THRESHOLD, static_cast<int>(2 * bytes));
    memory.reset();
}
void WarmMemory::keepLittle() { mallopt(M_TRIM_THRESHOLD, USUALLY_KEPT); }
