// The pages of pictures on the graphics card. What a scene needs is fetched beforehand, read by threads and handed over in
// slices, so that no frame has to wait for it.
#pragma once

#include "pages.h"
#include "warm_memory.h"

#include <cstddef>
#include <future>
#include <optional>
#include <span>
#include <vector>

struct SDL_Renderer;
struct SDL_Texture;

SDL_Texture* newTexture(SDL_Renderer* renderer, int width, int height); // none when it doesn't fit: the log says so
bool canBlendPages(SDL_Renderer* renderer);

class PageShelf {
public:
    static constexpr std::size_t MOST_BYTES = 150'000'000; // of all pages at once

    explicit PageShelf(SDL_Renderer* renderer); // which must outlive it
    ~PageShelf();
    PageShelf(const PageShelf&) = delete;
    PageShelf& operator=(const PageShelf&) = delete;

    struct Page {
        SDL_Texture* texture = nullptr; // none: it is damaged
        Vec2 size{1, 1};
    };
    void beginFrame() { ++frame; }
    const Page& page(int number); // read at once if it isn't there: the game halts for it

    // A few milliseconds' worth, more when a player waits for it; true: they are there, or nothing more has room.
    bool fetch(std::span<const int> needed, bool isAwaited);
    void keep(std::span<const int> needed); // and what the last frame showed; all others go
    std::size_t bytes() const;
private:
    struct Place : Page {
        bool isAsked = false;
        std::uint32_t seen = 0; // in which frame
    };
    struct Arrived {
        int page;
        PagePixels pixels;
        WarmMemory forTexture;
        int rows = 0; // that have been handed over
    };
    struct Reading {
        int page;
        std::future<Arrived> result;
    };
    Place& at(int number);
    bool isComing(int number) const;
    void read(std::span<const int> needed); // as many at once as the memory allows
    bool makeRoom(std::size_t wanted, std::span<const int> needed);
    void take(std::vector<Reading>::iterator reading); // waits for its end
    void handOver(int rows);
    void letGo(Place& place);

    SDL_Renderer* renderer;
    std::vector<Place> places; // by the page's number
    std::uint32_t frame = 1;
    std::vector<Reading> readings;
    std::optional<Arrived> arrived;
};
