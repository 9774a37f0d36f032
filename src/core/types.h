// What the board, the profile, the shop and the documents all name.
#pragma once

struct LevelID {
    int id = 0, version = 0;
    bool operator==(const LevelID&) const = default;
};

// Boosters used inside a level, those chosen before it, and the steps of the offer when its moves have run out. Profiles keep
// boosters by their number: new ones go to the end.
enum class InGameBoosterTypes { HAMMER, DICE, TRAIN, FIREWORKS };
enum class PreGameBoosterTypes { ROCKET, BOMB, TWO_GLIDERS, RAINBOW };
enum class EndGameBoosterTypes {
    MOVES,
    MOVES_PLUS_ROCKET,
    MOVES_PLUS_BOMB,
    MOVES_PLUS_RAINBOW_AND_GLIDER,
    MOVES_PLUS_BONUSES,
    LOT_MOVES_PLUS_BONUSES,
    COUNT
};

enum class Scenes { Intro, GameScene, MapScene, HistoryScene, Lobby, RoomsChooseScene, TransitionScene };
