// What a frame is made of, in this order: App::step. Game code calls nothing of it.
//     1 touches  2 updates  3 tweens  4 routines  5 animators, particles  6 ends of frame  7 destruction  8 drawing  9 scene
#pragma once

#include "object.h"

#include <cstdint>

constexpr double TIME_TOLERANCE = 1e-4; // seconds; what is due this soon is due

namespace pointer {
void update(); // 1: hands on what the fingers did since the last frame
void reset();
}
namespace objects {
bool start();               // `started` for all that have become active; false: there was nothing new
void update(float seconds); // 2
void removeDoomed();        // 7
void changeScene();         // 9
void awaitPages();          // from now on a new scene waits until its pages of pictures have arrived: they are read meanwhile
void pagesArrived();
std::vector<std::string> neededPages(); // by the next scene while it waits, else by this one
void free();                            // the memory of what has been destroyed
void tellPaused(bool paused);
void end(); // all of them, at the end of the app
}
namespace routines {
std::uint32_t start(Component& owner, Routine routine);
void beginFrame();
void resume();       // 4
void endFrame();     // 6
void free();         // what ended ones held
void markInactive(); // those on inactive objects; they end with `stopMarked`, when `disabled` has been called
void stopMarked();
void stop(const Component& owner);
}
namespace particles {
void update(float seconds); // 5: when everything has moved; trails too
}
namespace tweens {
void update(); // 3
bool move(const Object& object);
void stop(const Object& object);
void complete(const Object& object);
void forget(); // all, silently
}
