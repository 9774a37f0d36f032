// One text in the binary wrapping of level files and cached documents.
#pragma once

#include <optional>
#include <string>
#include <string_view>

std::string wrapText(std::string_view text);
std::optional<std::string> unwrapText(std::string_view bytes); // none when damaged
