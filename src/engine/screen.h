// The window, or the same renderer without one.
#pragma once

#include "pages.h"
#include "recording.h"

#include <memory>
#include <string>

class Graphic;
class InputField;
class Painter;
struct SDL_Renderer;
struct SDL_Window;

class Screen {
public:
    enum class Kind { WINDOW, PICTURE };
    // Takes its size from the device and keeps it up to date there. None when nothing can be drawn; the log says why.
    // What draws pictures can't grow: it has room for the largest from the start.
    static std::unique_ptr<Screen> open(Kind kind, const std::string& title, Vec2 largest = {});
    ~Screen();
    struct Arrivals {
        std::vector<Input> inputs;
        bool isClosed = false;
    };
    Arrivals poll(); // what has happened to the window since the last call
    void resize(Vec2 pixels);
    void draw(float share = 1);    // everything on stage
    void drawBetween(float share); // the same on its way there: 0 is where the frame before had it
    int picturesASecond() const;
    bool show();                        // what has been drawn; false: it looks like the last picture, which stays
    bool fetchPages();                  // a little of what this scene and the next one need; true: it is there
    PagePixels picture() const;         // what draw() has drawn, and the black edges
    Vec2 fromPicture(Vec2 pixel) const; // counted from its upper left corner, as a touch counts it
    int drawCalls() const;
    std::size_t pageBytes() const; // of pictures, on the graphics card
private:
    Screen(SDL_Window* window, SDL_Renderer* renderer);
    bool renew(); // phones may lose what the graphics card held for a game in the background; false: it can't draw any more
    Vec2 pixelsPerPoint() const;
    Vec2 edge() const; // from the upper left corner
    void leaveEdges();
    void keepInSight(const Graphic& field) const;
    SDL_Window* window;
    SDL_Renderer* renderer;
    std::unique_ptr<Painter> painter;
    const InputField* typedInto = nullptr;
};

bool startVideo();             // which may still go dark, and the computer lock itself; false: there is no display
void take(const Input& input); // hands touches, text and size on to the game; pauses and the time are the caller's
bool writePng(const std::string& path, const PagePixels& pixels);
