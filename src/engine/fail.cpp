#include "fail.h"
#include "services.h"

#include <stdexcept>

void fail(std::string_view sentence) {
    engine().log.error(sentence);
    throw std::logic_error(std::string(sentence));
}
