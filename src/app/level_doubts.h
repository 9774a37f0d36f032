// What the maker of a level should know about it, though the game plays it all the same.
#pragma once

#include <string>
#include <vector>

struct LevelChoice;

std::vector<std::string> doubtsAbout(const LevelChoice& level); // the document has passed checkLevel
