#include "fail.h"
#include "services.h"

#include <cstdlib>
#include <stdexcept>

namespace {
bool areTheEnd = false;
}

void fail(std::string_view sentence) {
    engine().log.error(sentence);
    if (areTheEnd) {
        engine().files.finish(); // what the player has just won may still be on its way to the disk
        std::abort();
    }
    throw std::logic_error(std::string(sentence));
}

void endAtFaults() { areTheEnd = true; }

#if __has_feature(address_sanitizer) // names the line then, too
extern "C" const char* __asan_default_options() { return "handle_abort=1"; }
#endif
