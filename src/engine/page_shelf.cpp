#include "page_shelf.h"

#include "services.h"

#include <SDL.h>
#include <algorithm>
#include <chrono>
#include <string>
#include <utility>

namespace {
constexpr int SLICE = 2 << 20;                   // bytes that are handed over in one go
constexpr std::uint64_t A_FEW_MS = 5;            // of a frame ...
constexpr std::uint64_t WHILE_AWAITED = 12;      // ... that the player only waits through
constexpr std::size_t MOST_AT_ONCE = 80'000'000; // bytes that wait for the graphics card or are being read

// Colours come multiplied by alpha, so adding is only a matter of the alpha that is written: one blending for everything.
SDL_BlendMode blending() {
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                      SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}
bool drawsInOurMemory() { return engine().device.graphics.find("llvmpipe") != std::string::npos; }
bool has(std::span<const int> pages, int page) { return std::ranges::find(pages, page) != pages.end(); }
}

SDL_Texture* newTexture(SDL_Renderer* renderer, int width, int height) {
    SDL_Texture* made = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
    if (!made) {
        engine().log.error(std::string("A page of pictures doesn't fit on this graphics card: ") + SDL_GetError());
        return nullptr;
    }
    SDL_SetTextureScaleMode(made, SDL_ScaleModeLinear);
    SDL_SetTextureBlendMode(made, blending());
    return made;
}

bool canBlendPages(SDL_Renderer* renderer) {
    const bool can = SDL_SetRenderDrawBlendMode(renderer, blending()) == 0;
    SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
    return can;
}

PageShelf::PageShelf(SDL_Renderer* renderer) : renderer(renderer) {}
PageShelf::~PageShelf() {
    for (Place& place : places) letGo(place);
}

PageShelf::Place& PageShelf::at(int number) {
    if (places.empty()) places.resize(pages::count());
    return places[number];
}

const PageShelf::Page& PageShelf::page(int number) {
    Place& place = at(number);
    place.seen = frame;
    if (!place.isAsked) {
        makeRoom(pages::bytes(number), {});
        place.isAsked = true;
        if (arrived) handOver(arrived->pixels.height);
        arrived = {number, pages::load(number), {}};
        handOver(arrived->pixels.height);
    }
    while (isComing(number)) {
        if (!arrived) take(std::ranges::find(readings, number, &Reading::page));
        handOver(arrived->pixels.height);
    }
    return place;
}

bool PageShelf::isComing(int number) const {
    return (arrived && arrived->page == number) || std::ranges::count(readings, number, &Reading::page) > 0;
}

bool PageShelf::fetch(std::span<const int> needed, bool isAwaited) {
    makeRoom(0, needed); // what couldn't wait may have taken too much
    const std::uint64_t end = SDL_GetTicks64() + (isAwaited ? WHILE_AWAITED : A_FEW_MS);
    const auto isThere = [](const Reading& one) {
        return one.result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    for (;;) {
        read(needed);
        const auto next = std::ranges::find_if(readings, isThere);
        if (!arrived && next == readings.end()) return readings.empty();
        if (SDL_GetTicks64() >= end) return false;
        if (!arrived) take(next);
        handOver(std::max(1, SLICE / (4 * std::max(1, arrived->pixels.width))));
    }
}

void PageShelf::read(std::span<const int> needed) {
    std::size_t atOnce = arrived ? pages::bytes(arrived->page) : 0;
    for (const Reading& reading : readings) atOnce += pages::bytes(reading.page);
    for (std::size_t i = 0; i < needed.size(); ++i) {
        const int page = needed[i];
        const std::size_t size = pages::bytes(page);
        if (at(page).isAsked) continue;
        if (atOnce > 0 && atOnce + size > MOST_AT_ONCE) return;
        if (!makeRoom(size, needed.first(i))) return; // those behind it, which may only be likely to come next, make way for it
        at(page).isAsked = true;
        atOnce += size;
        const auto load = [page](WarmMemory forTexture) {
            forTexture.use();
            return Arrived{page, pages::load(page), std::move(forTexture)};
        };
        readings.push_back({page, std::async(std::launch::async, load, drawsInOurMemory() ? WarmMemory(size) : WarmMemory{})});
    }
}

// What wasn't seen for longest goes first; what is on the screen stays.
bool PageShelf::makeRoom(std::size_t wanted, std::span<const int> needed) {
    while (bytes() + wanted > MOST_BYTES) {
        Place* oldest = nullptr;
        for (int page = 0; page < pages::count(); ++page)
            if (Place& place = at(page); place.texture && place.seen + 1 < frame && !has(needed, page) && !isComing(page))
                if (!oldest || place.seen < oldest->seen) oldest = &place;
        if (!oldest) return false;
        letGo(*oldest);
    }
    return true;
}

void PageShelf::take(std::vector<Reading>::iterator reading) {
    arrived = reading->result.get();
    readings.erase(reading);
}

void PageShelf::handOver(int rows) {
    const PagePixels& pixels = arrived->pixels;
    Place& place = at(arrived->page);
    if (arrived->rows == 0) {
        if (pixels.width > 0)
            arrived->forTexture.handTo([&] { place.texture = newTexture(renderer, pixels.width, pixels.height); });
        else
            engine().log.error("A page of pictures is missing or damaged: build the game again.");
    }
    if (place.texture) {
        place.size = {static_cast<float>(pixels.width), static_cast<float>(pixels.height)};
        const SDL_Rect slice{0, arrived->rows, pixels.width, std::min(rows, pixels.height - arrived->rows)};
        SDL_UpdateTexture(place.texture, &slice, &pixels.bytes[std::size_t{4} * pixels.width * slice.y], pixels.width * 4);
        arrived->rows += slice.h;
    }
    if (!place.texture || arrived->rows == pixels.height) arrived.reset();
}

void PageShelf::keep(std::span<const int> needed) {
    for (int page = 0; page < pages::count(); ++page)
        if (Place& place = at(page); place.texture && place.seen < frame && !has(needed, page) && !isComing(page)) letGo(place);
}

void PageShelf::letGo(Place& place) {
    SDL_DestroyTexture(place.texture);
    place = {};
}

std::size_t PageShelf::bytes() const {
    std::size_t all = 0;
    for (const Reading& reading : readings) all += pages::bytes(reading.page);
    for (const Place& place : places)
        if (place.texture) all += static_cast<std::size_t>(4 * place.size.x * place.size.y);
    return all;
}
