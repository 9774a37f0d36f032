#include "ui/lobby/level_map.h"

#include "core/session.h"
#include "engine/templates.h"
#include "ui/binding/data_bind_context.h"
#include "ui/lobby/map_panels.h"
#include "ui/lobby/transition_ui.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float PIECE_WIDTH = 2048;
constexpr int PIECES = 3, LEVELS_IN_PIECE = 8;
}

// A level

void MapLevel::describe(Description<MapLevel>& d) {
    d.fields<&MapLevel::done, &MapLevel::current, &MapLevel::locked>().operations<&MapLevel::clicked>();
}

void MapLevel::show(int level, int currentLevel) {
    const Ref<Object>& shown = level < currentLevel ? done : level == currentLevel ? current : locked;
    for (const Ref<Object>& look : {done, current, locked}) look->setActive(look == shown);
    shown->find<Text>()->text = std::to_string(level);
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
}

float LevelMap::placeOf(int level) const {
    const std::vector<MapLevel*> levels = pieces.front()->findAll<MapLevel>();
    const int before = level - 1;
    return static_cast<float>(before / LEVELS_IN_PIECE) * PIECE_WIDTH +
           levels.at(static_cast<std::size_t>(before % LEVELS_IN_PIECE))->get<Rect>()->position.x;
}

void LevelMap::show(int current, int maxLevel) {
    currentLevel = current;
    lastLevel = std::max(current, maxLevel);
    const float seen = get<Rect>()->size().x, half = seen / 2;
    way().sizeDelta.x = std::max(seen, placeOf(lastLevel) + half);
    const float hidden = way().sizeDelta.x - seen;
    get<ScrollView>()->setPlace({hidden > 0 ? std::clamp((placeOf(current) - half) / hidden, 0.f, 1.f) : 0, 0});
    layPieces();
}

void LevelMap::update(float) {
    if (const int first = static_cast<int>(std::floor(-way().position.x / PIECE_WIDTH)); first != firstPiece) {
        firstPiece = first;
        layPieces();
    }
}

void LevelMap::layPieces() {
    for (int number = firstPiece; number < firstPiece + PIECES; ++number) {
        Object& piece = *pieces[static_cast<std::size_t>((number + PIECES) % PIECES)];
        piece.get<Rect>()->position.x = static_cast<float>(number) * PIECE_WIDTH;
        int level = number * LEVELS_IN_PIECE;
        for (MapLevel* button : piece.findAll<MapLevel>()) {
            const bool isThere = ++level >= 1 && level <= lastLevel;
            button->object().setActive(isThere);
            if (isThere) button->show(level, currentLevel);
        }
    }
}
