// Hands graphics to SDL's renderer. Neighbours of one page become one draw call; so do others that don't cover each other.
#pragma once

#include "drawing.h"
#include "letters.h"
#include "outline.h"
#include "page_shelf.h"
#include "scene_fade.h"
#include "stage.h"

#include <cstdint>
#include <string>
#include <vector>

class Painter {
public:
    explicit Painter(SDL_Renderer* renderer); // which must outlive it
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;
    // A picture that looks like the last one isn't drawn: that saves a phone's battery.
    void frame(Vec2 screen, float share = 1); // everything on stage
    // The same picture again, its things on their way from where the frame before had them: 1 is where they stand.
    void between(Vec2 screen, float share);
    bool present();                  // what has been drawn since the last call; false: nothing
    void forget() { isLost = true; } // the window may have lost its picture
    bool fetchPages(Vec2 screen);    // a little of what this scene and the next one need; true: all that has room is there
    PagePixels read(Vec2 screen);    // the last picture
    int drawCalls() const { return static_cast<int>(batches.size()); } // of the last frame
    std::size_t pageBytes() const { return shelf.bytes(); }            // of pictures, on the graphics card

    // For graphics while they paint themselves, in their object's own units.
    struct Corner {
        Vec2 at;
        Colour colour;
        Vec2 on; // share of the picture, y up
    };
    void useWorldUnits();
    void number(std::uint32_t next) { nextNumber = next; } // by which the next quad is known again in the next frame; they grow
    float pixels() const;                                  // per unit
    bool isSeen(Area area) const;
    void piece(const Picture& picture, Area source, Area target, Colour colour);    // source: pixels of the whole picture, y up
    void cutPiece(const Picture& picture, Area source, Area target, Colour colour); // whose source grows or shrinks
    void whole(const Picture& picture, Area target, Colour colour) { piece(picture, {{}, picture.size}, target, colour); }
    void turned(const Picture& picture, Vec2 middle, Vec2 size, float radians, Colour colour);
    void plain(Area target, Colour colour);
    void stretched(const Picture* picture, const Corner (&corners)[4]); // round about; without a picture a band with soft edges
    void letter(const Letters::Glyph& glyph, Vec2 pen, float size, Colour colour);
private:
    using Page = PageShelf::Page;
    using Vertex = PageVertex;
    struct Quad {
        std::uint32_t number, before; // before: its place in the last frame
        bool isCut = false, isSoft = false;
    };
    static constexpr std::uint32_t NEW = ~0u;
    struct Frame {                    // what has been drawn: things slide from one to the next
        std::vector<Vertex> vertices; // four a quad
        std::vector<Quad> quads;
        std::vector<Clip> clips; // in pixels
        void clear() { vertices.clear(), quads.clear(), clips.clear(); }
    };
    struct Room { // that something takes in this frame, and took in the last one
        Box now, before;
        void add(const Room& other);
        bool isApartFrom(const Room& other) const; // all the way from one to the other
        bool operator==(const Room&) const = default;
    };
    struct Item { // what one graphic draws on one page: quads that follow each other
        Room room;
        std::uint32_t firstQuad, quads;
        int next, shape; // shape: the clip area to whose outline they are cut; none: -1
        bool operator==(const Item&) const = default;
    };
    struct Batch {
        int page, clip; // clip: the area beyond whose box it may reach; none: -1
        Room room;
        int first, last;
        bool operator==(const Batch&) const = default;
    };
    struct Shown { // all that a picture is made of
        Vec2 screen, edge;
        Colour background;
        std::vector<Vertex> vertices;
        std::vector<Clip> clips;
        std::vector<Item> items;
        std::vector<Batch> batches;
        bool operator==(const Shown&) const = default;
    };
    void aim(Vec2 screen); // as the camera does
    void paint(const Staged& one);
    void show(Vec2 screen, float share);
    Vertex* quad(int page, const Vec2 (&at)[4]); // its four vertices to be completed; none if it is off the screen
    Vertex* quad(int page, Area target, Area on, Colour colour);
    void closeItem();
    enum class Seen { WHOLLY, PARTLY, NOT_AT_ALL };
    Seen seenWithin(int clip, const Room& room) const; // that area's box
    bool covers(const Batch& batch, const Room& room) const;
    void mixWithLast(float share);
    bool isAllSlow(float height) const; // of the screen
    void drawAll(const Shown& all);
    void flush(const Batch& batch, const Shown& all);
    const Clip& lastOf(const Clip& clip) const; // in the last frame, if it was there
    void setColour(Vertex& vertex, Colour colour) const;
    const Page& page(int number);
    void refreshLetters();

    static constexpr int LETTERS = 1 << 16; // numbers of glyph pages begin here
    SDL_Renderer* renderer;
    Stage stage;
    PageShelf shelf;
    std::vector<Page> letters;
    std::string drawnScene, tidiedFor;
    int drawnBeginning = 0; // of that scene
    double drawnAt = 0;
    SceneFade oldScene;
    Frame now, last;
    Shown shown, next;
    bool isLost = false, isDrawn = false;   // isDrawn: and not yet presented
    bool isSlow = false;                    // this frame looks like all on the way to it
    inline static std::uint32_t frames = 0; // of all painters, as each thing remembers where it was in the last one
    Colour background;
    std::vector<std::uint32_t> indices;
    std::vector<Vertex> cutVertices; // of a batch with shapes
    std::vector<Item> items;
    std::vector<Batch> batches;
    Affine view; // from the world to pixels, y down
    Box screenBox, paintedBox;

    // Of the graphic that paints
    Affine toScreen;                                         // from its own units, or from the world
    std::uint32_t nextNumber = 0, before = 0, beforeEnd = 0; // its quads; its places in the last frame that are still to come
    float alpha = 1;
    bool isAdditive = false, isSoft = false;
    int clip = -1, openPage = -1;
    Item open{};
};
