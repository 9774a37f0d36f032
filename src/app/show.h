#pragma once

#include <string_view>

bool showAlone(std::string_view templatePath); // in the middle of an empty scene; false when there is no such template
