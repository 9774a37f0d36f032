// Steps an app from its start to its end: in a window, for pictures, or without a screen.
#pragma once

#include "app.h"
#include "recording.h"

#include <string>
#include <vector>

struct TimeOfDay {
    std::int64_t utcTicks = 0, localOffset = 0; // as the clock has them
    template <class J> void json(J& j) { j("utcTicks", utcTicks), j("localOffset", localOffset); }
};
TimeOfDay timeOfDay();         // of this computer
Vec2 fittingWindow(Vec2 size); // smaller in the same shape, where this computer's display has no room for that size

struct Tap {
    Vec2 at; // pixels of the picture, from its upper left corner
    float time = 0;
};

struct RunPlan {
    enum class Kind { WINDOW, PICTURE, HEADLESS };
    Kind kind = Kind::WINDOW;
    std::string title; // of the window
    std::string scene; // the time of pictures counts from its first frame; empty: from the first frame of all

    std::string picture;                   // FILE.png; with several moments FILE-1.png, FILE-1.5.png ...
    std::vector<std::string> moments{"0"}; // seconds, as they were written
    std::vector<Tap> taps{};               // by a finger of their own, at times counted like the moments

    std::string record;      // none: not recorded
    std::string recordStart; // what a replay has to begin with: Recording::start
    std::optional<Recording> replay;
};

int run(App& app, RunPlan plan); // the program's exit status
