// A sound of the resources, as the audio players see it.
#pragma once

#include <string>

struct Mix_Chunk;
class Sound {
public:
    std::string file;
    float length = 0;                   // seconds
    mutable Mix_Chunk* chunk = nullptr; // read when first heard
};
