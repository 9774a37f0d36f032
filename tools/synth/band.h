// Plays a piece of music from its bars.
#pragma once

#include "recipe.h"
#include "stage.h"

Stereo play(const Music& music, const Instruments& instruments);
