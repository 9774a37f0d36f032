/*
 * Shows a long path of levels with three pieces that are laid again as the map scrolls. show
 * stores the levels, scrolls to the current one and, right after a win, lets the sign hop there.
 * update calls layPieces whenever the left edge enters another step, and layPieces gives pieces
 * their places and buttons their numbers and looks. Places are measured on the first piece, so the
 * pieces must be alike.
 */
#include "ui/lobby/level_map.h"

#include "core/session.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/tween.h"
#include "ui/binding/data_bind_context.h"
#include "ui/lobby/map_panels.h"
#include "ui/lobby/transition_ui.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {
constexpr float PIECE_WIDTH = 2048;
constexpr int PIECES = 3, LEVELS_IN_PIECE = 8;
constexpr float STEP = PIECE_WIDTH / LEVELS_IN_PIECE;
constexpr int STEPS_AHEAD = 2;                          // that a thrown map goes until the next frame
const std::string SIGN_PREFS_KEY = "SignStandsOnLevel"; // as the player saw it last
}

// A level

void MapLevel::describe(Description<MapLevel>& d) {
    d.fields<&MapLevel::done, &MapLevel::current, &MapLevel::locked, &MapLevel::sign>().operations<&MapLevel::clicked>();
}

void MapLevel::show(int level, int currentLevel) {
    const Ref<Object>& shown = level < currentLevel ? done : level == currentLevel ? current : locked;
    for (const Ref<Object>& look : {done, current, locked}) look->setActive(look == shown);
    shown->find<Text>()->text = std::to_string(level);
}

void MapLevel::letSignHopFrom(Vec2 wonLevel) {
    constexpr float UNTIL_SEEN = .7f, TIME = .5f; // seconds
    constexpr float HEIGHT = 120, LOWER = 24;     // canvas units; the buttons of won levels are smaller
    // left runs from 1, on the won level, to 0, on this one. The last term is the arc: 0 at both
    // ends and 4 * 120 * .5 * .5 = 120 half way.
    const auto show = [=, this](float left) {
        sign->shift = {wonLevel.x * left, (wonLevel.y - LOWER) * left + 4 * HEIGHT * left * (1 - left)};
    };
    // Puts the sign on the won level at once, for the tween waits .7 seconds.
    show(1);
    countTo(sign->object(), 1, 0, TIME, show).delay(UNTIL_SEEN).ease(Easing::IN_OUT_SINE);
}

void MapLevel::clicked() { // as the big button does
    if (!current->isActive()) return;
    if (const auto* bars = scene::first<TransitionGUIManager>()) bars->bottomPanel->PlayButtonClicked();
    service<IModel>().getRootContext().runCommmand("gotoGame");
}

// The path

void LevelMap::describe(Description<LevelMap>& d) { d.needs<ScrollView>(); }

Rect& LevelMap::way() const { return *object().children().front()->get<Rect>(); }

void LevelMap::created() {
    for (int i = 0; i < PIECES; ++i) pieces.push_back(instantiate("Prefabs/UI/Lobby/MapPiece", &way().object()));
    engine().device.resized.add(this, [this] { showCurrentLevel(); });
}

// Level 10 has 9 before it: button 1 of its piece, counted from 0, and one piece of 2048 further
// on. Levels begin at 1; with 0 the call of at() throws.
Vec2 LevelMap::placeOf(int level) const {
    const std::vector<MapLevel*> levels = pieces.front()->findAll<MapLevel>();
    const int before = level - 1;
    return levels.at(static_cast<std::size_t>(before % LEVELS_IN_PIECE))->get<Rect>()->position +
           Vec2{static_cast<float>(before / LEVELS_IN_PIECE) * PIECE_WIDTH, 0};
}

void LevelMap::showCurrentLevel() {
    const float seen = get<Rect>()->size().x, half = seen / 2;
    // Wide enough for the last level to stand in the middle. With a view of 2000 and the last
    // level at 5000 the way is 6000 and 4000 of it hidden; a current level at 3000 then gives
    // (3000 - 1000) / 4000 = .5.
    way().sizeDelta.x = std::max(seen, placeOf(lastLevel).x + half);
    const float hidden = way().sizeDelta.x - seen;
    get<ScrollView>()->setPlace({hidden > 0 ? std::clamp((placeOf(currentLevel).x - half) / hidden, 0.f, 1.f) : 0, 0});
    layPieces();
    way().object().leap();
}

void LevelMap::show(int current, int maxLevel) {
    currentLevel = current;
    lastLevel = std::max(current, maxLevel);
    showCurrentLevel();

    // Only a step from the level saved last to the very next one makes the sign hop, and saving at
    // once keeps the hop from coming twice.
    const bool isJustWon = current > 1 && engine().preferences.number(SIGN_PREFS_KEY) == current - 1;
    engine().preferences.set(SIGN_PREFS_KEY, current);
    if (!isJustWon) return;
    for (MapLevel* level : way().object().findAll<MapLevel>())
        if (level->current->isActive()) level->letSignHopFrom(placeOf(current - 1) - placeOf(current));
}

// floor gives -1 when the way is pulled right of its start, where a plain cast would give 0.
int LevelMap::stepAtLeftEdge() const { return static_cast<int>(std::floor(-way().position.x / STEP)); }

void LevelMap::update(float) {
    if (stepAtLeftEdge() != firstStep) layPieces();
}

void LevelMap::layPieces() {
    firstStep = stepAtLeftEdge();
    const float left = static_cast<float>(firstStep - STEPS_AHEAD) * STEP;
    const float right = left + (2 * STEPS_AHEAD + 1) * STEP + get<Rect>()->size().x;
    // At step 10 left is 8 * 256 = 2048, so pieces 1, 2 and 3 are laid. They reach as far as right
    // while the view is no wider than 3072.
    const int firstPiece = static_cast<int>(std::floor(left / PIECE_WIDTH));
    for (int number = firstPiece; number < firstPiece + PIECES; ++number) {
        // Numbers left of the start are negative: -1 % 3 is -1, and adding 3 makes it 2. A number
        // keeps its piece, so those still in view don't move.
        Object& piece = *pieces[static_cast<std::size_t>((number % PIECES + PIECES) % PIECES)];
        const float place = static_cast<float>(number) * PIECE_WIDTH;
        if (std::exchange(piece.get<Rect>()->position.x, place) != place) piece.leap();
        int level = number * LEVELS_IN_PIECE;
        for (MapLevel* button : piece.findAll<MapLevel>()) {
            const float at = place + button->get<Rect>()->position.x;
            const bool isNear = at > left && at < right; // the others would cost time in every picture
            // ++level stands first so that it counts each button, hidden ones too.
            const bool isThere = ++level >= 1 && level <= lastLevel && (isNear || level == currentLevel);
            button->object().setActive(isThere);
            if (isThere) button->show(level, currentLevel);
        }
    }
}
