// Playing one level at once, for those who make levels, for tests and for automatic play. The run has a profile of its
// own: what the player has saved is neither used nor changed.
#pragma once

#include "board/model/level_file.h"

#include <memory>
#include <string>

struct LevelChoice {
    int number = 0;
    std::string document; // the level file's text; empty: the built-in level of that number
    template <class J> void json(J& j) { j("number", number), j("document", document); }
};

LevelChoice readLevelChoice(const std::string& numberOrFile); // throws BadOption
void startWithLevel(const LevelChoice& choice);               // right after the session has been made
