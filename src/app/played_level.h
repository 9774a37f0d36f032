// A level played by a program: the whole game without a window, touched on its screen, stepped as fast as it goes.
#pragma once

#include "app/level_start.h"
#include "board/i_level_controller.h"
#include "engine/headless.h"

// The next pieces to enter the column, as in "r b V", in place of those that the refill has planned.
void enterNext(ILevelController& controller, int column, std::string_view pieces);

// A finger on the screen: down in the middle of the cell, up the given pixels away. Takes two frames.
Vec2 onScreen(const Cell& cell);
void touch(App& game, const Cell& cell, Vec2 way, float frameTime);

class PlayedLevel : public Tracked {
public:
    enum class Tutorials { OFF, ON };
    explicit PlayedLevel(const LevelChoice& choice, std::uint64_t seed = 1, float frameTime = 1 / 30.f,
                         Vec2 screen = Setup{}.screen, Tutorials tutorials = Tutorials::OFF);
    explicit PlayedLevel(App& running); // the level that a running game opens, played with its lessons
    ~PlayedLevel();

    App& game() { return app; }
    void frame();
    float now() const; // game time
    ILevelController& controller() const;
    LevelModel& board() const;
    int moves() const;

    bool isPlayable() const; // loaded, and neither won nor lost
    bool isSettled() const;  // waits for the player
    bool settle();           // steps until then, or until the attempt has ended; false: it never comes to rest

    void swap(GridPosition from, GridPosition to); // a finger moves from one cell to its neighbour
    void tap(GridPosition at);
    void hold(GridPosition at, Vec2 way = {}); // a finger goes down there and moves on by shares of a cell, y down like the rows
    void letGo();
    bool playBestMove(); // the one that a hint would show; false: there is none

    void next(int column, std::string_view pieces) { enterNext(controller(), column, pieces); }

    enum class End { NONE, WIN, FAIL, MOVES }; // MOVES: none are left, more are on offer
    End end() const { return ended; }
    void retry(); // the same level anew

private:
    void begin();
    void listen();

    std::unique_ptr<HeadlessApp> own; // none in a running game
    App& app;
    float frameTime;
    std::optional<Vec2> held; // where a finger is
    End ended = End::NONE;
};
