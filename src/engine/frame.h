// Where the parts of the engine join in a frame; game code needs none of this. app.cpp calls all of it, in this order:
//     1 touches  2 updates  3 tweens  4 routines  5 animators, particles  6 ends of frame  7 destruction  8 drawing  9 scene
// Drawing hangs on App::draw. What a part keeps between frames, it forgets in its `reset`: another run may follow.
#pragma once

#include "object.h"

namespace pointer {
void update(); // 1: hands on what the fingers did since the last frame
void reset();
}
namespace particles {
void update(float seconds); // 5: when everything has moved; trails too
}
namespace scene {
const std::vector<Object*>& tops(); // the trees of the scene and of what survives it, in the order of their creation
}
