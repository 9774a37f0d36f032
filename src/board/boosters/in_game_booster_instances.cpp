/*
 * Shows a booster's animation over the board and uses the booster when the animation ends.
 * useInGameBooster() picks the instance by type, quiets hints and clicks, and places it;
 * AnimationEnded() later sends the command for the cell remembered in selectedCell. Between the
 * two the player's clicks are blocked.
 */
#include "board/boosters/in_game_booster_instances.h"

#include "board/boosters/line_sweep.h"
#include "board/engine/command_flow_controller.h"
#include "board/engine/field_click_handler.h"
#include "board/i_level_controller.h"
#include "board/level_guests.h"
#include "board/model/level_model.h"
#include "board/view/cell_view.h"
#include "board/view/level_view.h"
#include "core/session.h"
#include "engine/templates.h"

#include <algorithm>

namespace {

void tintField(InGameBoosterTypes type, const Cell& aimed) {
    const auto swept = sweptCells(aimed, type == InGameBoosterTypes::TRAIN);
    // The cells outside the sweep get true, those that will be hit get false.
    for (const Cell* cell : aimed.model->getAllCells()) viewOf(*cell)->tintView(std::ranges::find(swept, cell) == swept.end());
    tintFieldForBooster(type, true);
}

}

void InGameBoosterInstance::describe(Description<InGameBoosterInstance>& d) {
    d.needs<Animator>()
        .fields<&InGameBoosterInstance::type, &InGameBoosterInstance::isOnCell>()
        .operations<&InGameBoosterInstance::AnimationEnded, &InGameBoosterInstance::hide>();
}

void InGameBoosterInstance::showBoosterOnField(Cell& cell) {
    selectedCell = &cell;
    const float size = getViewSize(cell);
    hide(); // it may still be leaving from its last use
    // A booster that isn't bound to a cell stands at the middle object of the level view, yet
    // still takes its size from the cell.
    object().setPosition(isOnCell ? getViewPosition(cell) : service<ILevelController>().levelView().getView().position());
    object().setLocalScale({size, size, 1});
    object().setActive(true);
}

void InGameBoosterInstance::AnimationEnded() {
    // The exchange empties selectedCell, so a second end of the same animation sends nothing.
    if (const Ref<Cell> cell = std::exchange(selectedCell, nullptr)) cell->sendForInGameBoosterUseCommnand(type, *cell);
}

void InGameBoosterInstances::useInGameBooster(InGameBoosterTypes type, Cell& cell) {
    const auto all = object().findAll<InGameBoosterInstance>();
    const auto booster = std::ranges::find(all, type, &InGameBoosterInstance::type);
    // Leaves before hints and clicks are touched, so a type without an instance doesn't lock the
    // board.
    if (booster == all.end()) return;

    ILevelController& level = service<ILevelController>();
    level.commandFlowController().hideHintsOnField();
    // Comes after the hiding, because a disabled manager ignores hideHint().
    if (IHintManager* hints = level.commandFlowController().hintManager()) hints->setHintEnabled(false);
    level.fieldClicklHandler().changeClickBlockingState(true);
    (*booster)->showBoosterOnField(cell);
    if (type == InGameBoosterTypes::TRAIN || type == InGameBoosterTypes::FIREWORKS) tintField(type, cell);
}
