// The last picture of a scene, out of which the next one comes.
#pragma once

#include "maths.h"

#include <functional>

struct SDL_Renderer;
struct SDL_Texture;

class SceneFade {
public:
    explicit SceneFade(SDL_Renderer* renderer) : renderer(renderer) {} // which must outlive it
    ~SceneFade();
    SceneFade(const SceneFade&) = delete;
    SceneFade& operator=(const SceneFade&) = delete;

    // Making such a large picture can take longer than a frame, so that is done beforehand. False: this call did it.
    bool prepare(Vec2 screen);
    bool isPrepared() const { return picture; } // perhaps for another size
    void begin(Vec2 screen, const std::function<void()>& drawOldScene);
    void draw(float share); // over the new scene, as far as that is on its way between two frames
    bool isSeen() const { return isRunning; }
private:
    SDL_Renderer* renderer;
    SDL_Texture* picture = nullptr;
    Vec2 size;
    double begun = 0;
    bool isRunning = false;
};
