#pragma once

#include "stage.h"

#include <string>

std::string asVorbis(const Stereo& sound, int channels); // a whole Ogg file, as long as the sound to the sample
