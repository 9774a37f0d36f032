// Does what a lesson asks for, with a finger.
#pragma once

#include "app/played_level.h"
#include "board/model/level_model.h"
#include "engine/pointer.h"
#include "finger.h"
#include "ui/tutorials/tutorial_manager.h"
#include "ui/tutorials/tutorial_marks.h"

inline void follow(PlayedLevel& level, const TaughtStep& step) {
    using Kind = TaughtStep::Kind;
    const auto cells = cellsOf(step, level.board());
    if (step.kind == Kind::SWAP) return level.swap(cells[0]->positionInModel, cells[1]->positionInModel);
    if (step.kind == Kind::TAP) {
        level.tap(cells[0]->positionInModel);
        return level.tap(cells[0]->positionInModel);
    }
    if (step.kind == Kind::SELECT_BOOSTER)
        return tap(level.game(), scene::first<TutorialUIBoostersHighlighter>()->button(step.booster)->position());
    if (step.kind == Kind::USE_BOOSTER) return level.tap(cells[cells.size() / 2]->positionInModel);
    tap(level.game(), {}); // its words
}
