// A level file as a person would write it: a cell a line, without what goes without saying.
#pragma once

#include "board/model/level_file.h"

std::string printLevel(const LevelVO& level);
std::string printLevelFile(const LevelVersionContainerVO& id, const std::string& document);
