// What came from outside, frame by frame: enough to play a run again, in the window, as pictures or without a screen.
#pragma once

#include "maths.h"

#include <fstream>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Input {
    enum class Kind { DOWN, MOVE, UP, TEXT, PAUSE, RESUME, SIZE, TIME, LOADING, LOADED };
    Kind kind;
    int finger = 0;
    Vec2 position{};    // or the new size; pixels, y up
    std::string text{}; // or the time of day, after frames were left out: UTC ticks and the local offset
};

struct FrameRecord {
    float length = 0;
    std::vector<Input> inputs; // that came before this frame
};

class Recorder {
public:
    Recorder(const std::string& path, std::string_view start); // start: what the run began with, one text
    explicit operator bool() const { return static_cast<bool>(file); }
    void add(const FrameRecord& frame);
private:
    std::ofstream file;
};

struct Recording {
    std::string start;
    std::vector<FrameRecord> frames;
    // A run that was cut off plays up to its last whole frame. None: no such file, or none of this kind.
    static std::optional<Recording> read(const std::string& path);
};
