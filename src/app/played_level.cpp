/*
 * Plays a level by program: it builds an App or borrows a running one, waits until the level can
 * be played, and turns moves into finger events on the screen. The methods advance the game by
 * steps of frameTime, and their time limits count in that game time, not in real seconds. Both
 * constructors end in begin(), which installs the listeners that set ended; isPlayable(), settle()
 * and retry() depend on that field. swap() and tap() return after two frames, so call settle()
 * before judging the board.
 */
#include "app/played_level.h"
#include "app/registration.h"
#include "board/engine/command_flow_controller.h"
#include "board/model/board_text.h"
#include "board/model/level_history.h"
#include "board/refill/decision_maker.h"
#include "board/view/cell_view.h"
#include "core/app_services.h"
#include "core/application_constants.h"
#include "core/session.h"
#include "engine/drawing.h"
#include "engine/fail.h"
#include "engine/pointer.h"
#include "ui/level/game_ui_manager.h"
#include "ui/tutorials/tutorial_manager.h"

namespace {
constexpr float LONGEST_LOADING = 60, LONGEST_TURN = 120; // seconds of game time

// Stands in for the scene service: its calls do nothing, so a request to change the scene leaves
// the level where it is.
struct OneScene : ISceneDataManager { // whoever won or lost stays in the level
    void LoadScene(Scenes) override {}
    void LoadSceneAndWait(Scenes) override {}
    void ActivateLoadedLevel() override {}
};
}

void enterNext(ILevelController& controller, int column, std::string_view pieces) {
    const LevelVO row = readLevelText(pieces);
    for (const LevelCell& planned : *row.gameField) {
        if (!planned.entity) fail("only pieces enter a board");
        const bool isCookie = planned.entity->entityType() == EntityTypes::COOKIE;
        GFF_NewEntityData entity{.type = planned.entity->entityType(), .subtype = planned.entity->subtype};
        // A cookie's number is read as its subtype but means its hit points: subtype 2 becomes hp
        // 2 with subtype 0.
        if (isCookie) entity.hp = std::exchange(entity.subtype, 0);
        // With several modifiers the last one's hp counts.
        for (const Modifier& ice : planned.entity->modifiers) entity.isIceAdding = true, entity.iceHP = ice.hp;
        controller.howFillTheFieldDecisionMaker().replaceNextGem(column, entity);
    }
}

Vec2 onScreen(const Cell& cell) { return Camera::main()->toScreen(getViewPosition(cell)); }

// Press and release get a frame each, so that the game sees them one after the other. The release
// is reckoned from where the cell was at the press.
void touch(App& game, const Cell& cell, Vec2 way, float frameTime) {
    const Vec2 begin = onScreen(cell);
    pointer::down(0, begin);
    game.step(frameTime);
    pointer::up(0, begin + way);
    game.step(frameTime);
}

// own is declared before app in the class, so it exists when app is bound to it. The types must be
// registered before the session is created, since registerGame() also sets the factory of its
// services.
PlayedLevel::PlayedLevel(const LevelChoice& choice, std::uint64_t seed, float frameTime, Vec2 screen, Tutorials tutorials)
    : own(std::make_unique<HeadlessApp>(Setup{.seed = seed, .screen = screen})), app(*own), frameTime(frameTime) {
    registerGame();
    TutorialManager::enableTutorial = tutorials == Tutorials::ON;
    GameSession::createInstance();
    startWithLevel(choice);
    // The replacement has to be in place before the scene is loaded and the level begins.
    GameSession::getServiceLocator()->unregisterService(&service<ISceneDataManager>());
    GameSession::getServiceLocator()->registerService<ISceneDataManager>(std::make_unique<OneScene>());
    scene::load(std::string(ApplicationConstants::GAME_SCENE_KEY));
    begin();
}

PlayedLevel::PlayedLevel(App& running) : app(running), frameTime(1 / 30.f) { begin(); }

void PlayedLevel::begin() {
    // Both waits share this start, so together they get 60 seconds: 1800 frames at the default
    // 1/30.
    const float begin = now();
    while (!GameSession::getServiceLocator()->hasService<ILevelController>()) {
        frame();
        if (now() > begin + LONGEST_LOADING) fail("The level's scene never starts.");
    }
    // Needs the controller that the first loop waits for, and comes before the second so that an
    // early end is noticed.
    listen();
    while (!isPlayable()) {
        frame();
        if (now() > begin + LONGEST_LOADING) fail("The level is never ready to be played.");
    }
    settle(); // a board without a move is dealt anew first
}

PlayedLevel::~PlayedLevel() {
    // The session goes while the app still stands, as members are destroyed after this body. A
    // borrowed game keeps its session.
    if (own) GameSession::destroyInstance();
}

void PlayedLevel::listen() {
    controller().winFlowEnded.add(this, [this] { ended = End::WIN; });
    controller().onShowPopup.add(this, [this](const std::string& name) {
        // The latest popup decides: a FAIL_POPUP after a PRE_FAIL_POPUP turns MOVES into FAIL.
        if (name == PopupNames::PRE_FAIL_POPUP) ended = End::MOVES;
        if (name == PopupNames::FAIL_POPUP) ended = End::FAIL;
    });
}

void PlayedLevel::frame() { app.step(frameTime); }
float PlayedLevel::now() const { return static_cast<float>(engine().clock.time); }
ILevelController& PlayedLevel::controller() const { return service<ILevelController>(); }
LevelModel& PlayedLevel::board() const { return controller().levelModel(); }
int PlayedLevel::moves() const { return controller().levelHistory().countOfMoves(); }

bool PlayedLevel::isPlayable() const {
    return ended == End::NONE && controller().isFullyGenerated && controller().currentStatus == SessionStatus::PLAY;
}

bool PlayedLevel::isSettled() const {
    return isPlayable() && board().isGameFieldStable() && controller().commandFlowController().isWaitingUserInput();
}

bool PlayedLevel::settle() {
    const float begin = now();
    // Steps at least once before looking, as the board may still seem at rest right after a touch.
    // An ended attempt also gives true, so check end() as well.
    do {
        frame();
        if (now() > begin + LONGEST_TURN) return false;
    } while (ended == End::NONE && !isSettled());
    return true;
}

void PlayedLevel::swap(GridPosition from, GridPosition to) {
    const Cell& cell = *board().getCell(from);
    touch(app, cell, onScreen(*board().getCell(to)) - onScreen(cell), frameTime);
}

void PlayedLevel::tap(GridPosition at) { touch(app, *board().getCell(at), {}, frameTime); }

void PlayedLevel::hold(GridPosition at, Vec2 way) {
    const Cell& cell = *board().getCell(at);
    // Only the first call presses; later ones move the same finger until letGo() clears held.
    if (!held) {
        pointer::down(0, onScreen(cell));
        frame();
    }
    // The way counts from the middle of the given cell, not from the last position. Local y points
    // up, so way {0, 1}, one row down, becomes (0, -1).
    held = Camera::main()->toScreen(cell.view->object().toWorld()({way.x, -way.y}));
    pointer::move(0, *held);
    frame();
}

void PlayedLevel::letGo() {
    if (held) pointer::up(0, *std::exchange(held, std::nullopt));
    frame();
}

bool PlayedLevel::playBestMove() {
    // A reference to the controller's live hint, which may change as the game steps. Positions are
    // therefore copied before the first touch.
    const Combination& best = controller().hintCombination;
    if (best.cellToSwitch) { // two cells to swap
        const Cell* other = best.targetCell ? best.targetCell : best.cellForConvertationInType;
        swap(other->positionInModel, best.cellToSwitch->positionInModel);
        return true;
    }
    if (best.cellsForConvertation.empty()) return false;
    const GridPosition bonus = best.cellsForConvertation.front()->positionInModel;
    if (best.cellsForConvertation.size() > 1) // a rainbow with its gem
        swap(bonus, best.cellsForConvertation[1]->positionInModel);
    else {
        tap(bonus);
        // A single special piece takes two taps.
        tap(bonus);
    }
    return true;
}

void PlayedLevel::retry() {
    // Must come first: isPlayable() is false while an end is noted, and the loop below would not
    // stop.
    ended = End::NONE;
    scene::first<GameUIManager>()->onRestartLevel();
    while (!isPlayable()) frame();
    settle();
}
