// Answers for everything that this game doesn't have yet. Whoever builds the real thing deletes its line here.
#pragma once

namespace absent {

void levelLoader(); // after the last level, the last one

}
