// Paths without extension; a missing one reads as none.
#pragma once

#include "drawing.h"

#include <optional>

class Sound;
namespace resources {
std::optional<std::string> text(std::string_view path);
std::vector<std::string> list(std::string_view folder);
const Picture* picture(std::string_view path);
std::vector<const Picture*> sheet(std::string_view path);
const Sound* sound(std::string_view path);
}
class AudioPlayer : public Component { // one-shots sound over each other
public:
    float volume = 1;
    bool muted = false;
    void playOnce(const Sound* sound);
    void loop(const Sound* sound, float delay);
    bool isPlaying() const;
};
