// What the levels teach, step by step, and the words for it.
#pragma once

#include "ui/level/tutorial_popup.h"
#include "ui/tutorials/tutorial_steps.h"

#include <memory>
#include <span>
#include <string_view>

struct TaughtStep {
    enum class Kind { SWAP, TAP, LOOK_AT_CELLS, LOOK_AT_GOALS, LOOK_AT_MOVES, SELECT_BOOSTER, USE_BOOSTER };
    int level;
    Kind kind;
    // "51 52 A0": column and row of each, A the eleventh column. A swap begins with its two, a tap with its one.
    std::string_view cells;
    std::string_view text;
    TutorialPopup::Layout layout = TutorialPopup::Layout::BOTTOM; // away from the taught cells
    InGameBoosterTypes booster = InGameBoosterTypes::HAMMER;
};

std::span<const TaughtStep> stepsForLevel(int level);                        // none: it teaches nothing
std::vector<Cell*> cellsOf(const TaughtStep& step, const LevelModel& board); // without those that the board doesn't have
std::unique_ptr<BaseTutorialStep> makeStep(const TaughtStep& step, TutorialTools& tools);
