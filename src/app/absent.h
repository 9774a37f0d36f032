// Answers for everything that this game doesn't have yet. Whoever builds the real thing deletes its line here.
#pragma once

class Object;

namespace absent {

void screensAfterLevels(Object& sessionObject); // back to the lobby without a word
void levelLoader();                             // after the last level, the last one
void registerBoardCommands();                   // done as soon as they are asked for

}
