// A level on the test's table: the real level controller with its commands, views and timings, without a window.
//
//     auto game = play(R"(
//         r y b g
//         y r r b
//         r g y y
//     )");
//     game->swap({0, 0}, {0, 1});
//     game->settle();
//     EXPECT_BOARD(*game, R"( ... )");
//
// Boards are written as in board_text.h; a dot is a gap that opens when the level has been loaded. A board without a move
// stays as it is, unless the game is set up to reshuffle. New pieces come by chance, except those named with `next`.
#pragma once

#include "app/played_level.h"
#include "board.h"
#include "board/engine/command_flow_controller.h"
#include "board/engine/level_controller.h"
#include "board/view/level_view.h"
#include "engine/drawing.h"
#include "engine/pointer.h"
#include "engine/templates.h"
#include "engine/widgets.h"
#include "level_services.h"

#include <sstream>

struct GameSetup {
    std::uint64_t seed = 1;
    bool reshuffles = false;
};

class BoardGame {
public:
    // The level is loaded; its first step runs in the first frame.
    explicit BoardGame(const LevelVO& level, GameSetup setup = {})
        : app(Setup{.seed = setup.seed}), services(std::make_shared<LevelVO>(level)) {
        Object::create("Main Camera").add<Camera>();
        if (setup.reshuffles) {
            Object& canvas = Object::create("Canvas");
            canvas.add<Canvas>();
            canvas.add<Rect>();
            instantiate("Prefabs/UI/ReshufflePanel", &canvas);
        } else
            registerCommand<FunctionCommand<CommandTypes::SHUFFLE_ENTITIES>>([](auto) {});
        controller = &Object::create("GameManager").add<LevelController>();
        controller->onShowPopup.add([this](std::string name) { popups.push_back(name); });
        controller->initialize();
    }

    HeadlessApp app;
    LevelServices services;
    LevelController* controller;
    std::vector<std::string> popups; // that the level has asked for

    LevelModel& model() const { return controller->levelModel(); }
    ICommandFlowController& flow() const { return controller->commandFlowController(); }
    int moves() const { return controller->levelHistory().countOfMoves(); }
    Cell& cell(GridPosition position) const { return *model().getCell(position); }

    // Time
    void frames(int count, float dt = FRAME) {
        while (count-- > 0) app.step(dt);
    }
    // Until the level waits for the player or has ended; returns the seconds that took.
    float settle(float dt = FRAME) {
        const double begin = engine().clock.time;
        do {
            app.step(dt);
            if (engine().clock.time > begin + LONGEST_TURN) {
                ADD_FAILURE() << "The board never comes to rest:\n" << board();
                break;
            }
        } while (flow().isWorking() && (!model().isGameFieldStable() || !flow().isWaitingUserInput()));
        return static_cast<float>(engine().clock.time - begin);
    }
    // Commands by hand, with the level's own steps stopped.
    template <CommandTypes TYPE> void run(int times = 1) {
        flow().stop();
        while (times-- > 0) controller->commandRunner().runCommand<TYPE>();
    }

    // From now on the command does only this.
    template <CommandTypes TYPE> void replace(typename FunctionCommand<TYPE>::Function instead) {
        controller->commandRunner().replaceCommand<FunctionCommand<TYPE>>(instead);
    }

    // The player
    void swap(GridPosition from, GridPosition to) { controller->cellTouchHandler(cell(from), to - from); }
    void tap(GridPosition at) { controller->cellTouchHandler(cell(at), {}); }
    void activateBonus(GridPosition at) { flow().activateBonus(cell(at)); }

    // With a finger on the screen
    void press(GridPosition at, Vec2 way = {}) { touch(app, cell(at), way, FRAME); }
    Vec2 onScreen(GridPosition at) const { return ::onScreen(cell(at)); }

    // The next pieces to enter the column, as in "r b V".
    void next(int column, std::string_view pieces) { enterNext(*controller, column, pieces); }
    void empty(std::initializer_list<GridPosition> positions) {
        for (const GridPosition position : positions)
            if (Entity* entity = std::exchange(cell(position).entity, nullptr)) controller->entityPool().addToPool(*entity);
    }

    std::string board() const { return printBoard(model()); }

    static constexpr float FRAME = 1 / 60.f;

private:
    static constexpr double LONGEST_TURN = 120; // seconds of game time
};

inline std::unique_ptr<BoardGame> play(std::string_view board, GameSetup setup = {}) {
    const LevelVO level = readLevelText(board);
    auto game = std::make_unique<BoardGame>(level, setup);
    for (const LevelCell& cell : *level.gameField)
        if (!cell.entity) game->empty({cell.position});
    return game;
}

inline const LevelModel& modelOf(const BoardGame& game) { return game.model(); }
