// A sound of the resources, as the audio players see it.
#pragma once

#include <memory>
#include <string>

struct Mix_Chunk;

class Sound {
public:
    std::string file;
    float length = 0;                                   // seconds
    mutable std::shared_ptr<Mix_Chunk> chunk = nullptr; // read when first heard; knows how it is freed
};
