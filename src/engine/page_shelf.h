// The pages of pictures on the graphics card. What a scene needs is fetched beforehand, read by a thread and handed over in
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

    bool fetch(std::span<const int> needed); // a few milliseconds' worth; true: they are there, or nothing more has room
    void keep(std::span<const int> needed);  // and what the last frame showed; all others go
    std::size_t bytes() const;
private:
    struct Place : Page {
        bool isAsked = false;
        std::uint32_t seen = 0; // in which frame
    };
    struct Reading {
        int page;
        WarmMemory forTexture;
        std::future<PagePixels> pixels; // ends before that memory does
    };
    struct Arrived {
        int page;
        PagePixels pixels;
        WarmMemory forTexture;
        int rows = 0; // that have been handed over
    };
    Place& at(int number);
    bool isComing(int number) const { return (reading && reading->page == number) || (arrived && arrived->page == number); }
    void readNext(std::span<const int> needed);
    bool makeRoom(std::size_t wanted, std::span<const int> needed);
    void take(); // what has been read, or will be in a moment
    void handOver(int rows);
    void letGo(Place& place);

    SDL_Renderer* renderer;
    std::vector<Place> places; // by the page's number
    std::uint32_t frame = 1;
    std::optional<Reading> reading;
    std::optional<Arrived> arrived;
};
