// Numbers and texts as people of the device's language write and sort them.
#pragma once

#include <string>
#include <string_view>

// "N0" groups thousands, "N2" also shows two decimals, "F1" one, "D3" fills up with zeros; or drawn: "#,0", "00", "0.0#", "0 %".
std::string formatNumber(double value, std::string_view format);
bool comesBefore(std::string_view a, std::string_view b); // in an alphabetical list: case and accents decide last
