// For tests that count coins and things: prices and gifts as they know them, whatever the game's own documents say by now.
#pragma once

#include "engine/resources.h"

inline const bool ARE_PRICES_KNOWN = (resources::addFolder("tests/prices"), true);
