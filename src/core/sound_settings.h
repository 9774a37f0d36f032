/*
 * Declares the sound settings that hold no state of their own between calls.
 */
#pragma once

#include "core/app_services.h"

class SoundSettings : public ISoundSettings { // kept in the preferences
public:
    void setSoundsMute(bool mute) override;
    void setMusicMute(bool mute) override;
    bool soundsMute() const override;
    bool musicMute() const override;
};
