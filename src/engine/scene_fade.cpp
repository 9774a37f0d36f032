#include "scene_fade.h"

#include "services.h"

#include <SDL.h>
#include <algorithm>

namespace {
constexpr double LENGTH = .3; // seconds
}

SceneFade::~SceneFade() {
    if (picture) SDL_DestroyTexture(picture);
}

bool SceneFade::prepare(Vec2 screen) {
    if (size == screen) return true;
    if (picture) SDL_DestroyTexture(picture);
    picture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, static_cast<int>(screen.x),
                                static_cast<int>(screen.y));
    size = screen;
    if (picture) SDL_SetTextureBlendMode(picture, SDL_BLENDMODE_BLEND);
    return false;
}

void SceneFade::begin(Vec2 screen, const std::function<void()>& drawOldScene) {
    prepare(screen);
    isRunning = picture && SDL_SetRenderTarget(renderer, picture) == 0; // or the old scene goes at once
    if (!isRunning) return;
    drawOldScene();
    SDL_SetRenderTarget(renderer, nullptr);
    begun = engine().clock.realTime;
}

void SceneFade::draw(float share) {
    if (!isRunning) return;
    const Clock& clock = engine().clock;
    const double passed = clock.realTime - begun - double{1 - share} * clock.frameTime;
    isRunning = passed < LENGTH;
    if (!isRunning) return;
    SDL_SetTextureAlphaMod(picture, static_cast<Uint8>((1 - std::max(0., passed) / LENGTH) * 255 + .5));
    SDL_RenderCopy(renderer, picture, nullptr, nullptr);
}
