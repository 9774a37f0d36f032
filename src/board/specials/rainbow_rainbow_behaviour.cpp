/*
 * Sends a wave of damage over the whole board from the cell of two paired rainbows. Until run,
 * only that cell is kept from falling; then all cells are blocked and the show starts. Its end
 * calls sweep, and the wave hands each cell it hits back to strike.
 */
#include "board/specials/rainbow_rainbow_behaviour.h"

#include "board/model/obstacles_helper.h"
#include "board/refill/predictors.h"
#include "board/specials/bonus_controllers.h"
#include "core/sound_manager.h"

RainbowRainbowBehaviour::RainbowRainbowBehaviour(Attempt& attempt, Cell& cell)
    : BaseBonusBehaviour(attempt, cell, cell.entity), waveDamageDealer(attempt) {
    waveDamageDealer.onDamageApplied.add([this](Cell& target) { strike(target, EntityExplosionTypes::RAINBOW_RAINBOW); });
}

// Else a portal could take them away before they fire.
void RainbowRainbowBehaviour::prepareToRun() { blockCell(cell, blockInitiator, BlockPurpose::FALLING); }

void RainbowRainbowBehaviour::run() {
    holdBoard();
    SoundManager::play(SoundKeys::RAINBOW_ACTION);
    targets = model.getAllCells();
    blockTargets(BlockPurpose::ALL);
    GFF_BasePredictor::predict(targets);
    RainbowRainbowController::activate(attempt, cell, [this, alive = shared_from_this()] { sweep(); });
}

void RainbowRainbowBehaviour::sweep() {
    // Walls go from all cells at once, before the wave sets out.
    for (Cell* target : targets) target->removeCellWall(ALL_WALLS);
    waveDamageDealer.applyDamage(cell.positionInModel, targets, [this, alive = shared_from_this()] {
        complete();
        ObstaclesHelper::tryToRemoveHiddenStatue(model);
    });
}
