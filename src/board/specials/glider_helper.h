// Where gliders fly, and how many start at once.
#pragma once

struct GliderHelper {
    static void setupJetMultiplier(int value) { jetBoosterMultiplier = value; }
    static inline int jetBoosterMultiplier = 1;
};
