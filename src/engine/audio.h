#pragma once

#include "object.h"

#include <vector>

class Sound;

// One-shots sound over each other and ring out when it goes. A loop ends with it; in the whole game one is heard at a time.
class AudioPlayer : public Component {
public:
    static void describe(Description<AudioPlayer>& d);
    static inline Event<void(const Sound&)> anyBegan; // told of all that would be heard, device or not
    float volume = 1;
    bool muted = false;
    void playOnce(const Sound* sound);
    void loop(const Sound* sound, float delay = 0);
    void stop();
    const Sound* loops() const { return looped; } // also while its delay runs; none: no loop
    bool isPlaying() const;                       // by the game clock, so that it is the same without a sound device
protected:
    void update(float) override;
    void disabled() override { stopLoop(); }
private:
    struct Voice {
        int channel; // none where nothing is heard
        double end;
    };
    void stopLoop();
    std::vector<Voice> voices;
    const Sound* looped = nullptr;
    bool hasLoopBegun = false;
    double loopBegin = 0;
};

namespace audio {
void open();             // for a run that can be heard; without a device the game goes on silently
void pause(bool paused); // all of it, while the game is in the background
void close();
}
