// Small pictures of boards on one sheet, ten to a row, to judge many levels at a glance.
#pragma once

#include <map>
#include <string>

bool drawSheet(const std::map<int, std::string>& levelFiles, const std::string& path); // by level
