/*
 * Carries out a player's move on the board and reports through done whether it counted. Without a
 * destination it is a tap that fires a special piece. With one, the swap is first checked against
 * the rules, then tried out on the model and taken back, and only then shown as a real move or as
 * a refusal. Accepted moves go into the switch history and reset the match counters. The pieces
 * change cells at once, but done waits for the effect to end.
 */
#include "board/engine/switch_entities_command.h"

#include "board/engine/swap_rules.h"
#include "board/model/level_history.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"
#include "board/view/switch_effects.h"

#include <algorithm>

namespace {

bool isBonusOn(const Cell& cell) { return isContainBonus(&cell); }

void swapEntitiesInCells(Cell& first, Cell& second) { std::swap(first.entity, second.entity); }

// The view hangs under its cell's view, so it has to be moved over after the pieces have changed
// cells.
void setEntityParent(Cell& cell) {
    if (cell.entity && cell.entity->viewComponent && cell.view) viewOf(*cell.entity)->setEntityParent(cell.view->object());
}

void stopAnimations(const Cell& cell) {
    if (cell.entity && cell.entity->viewComponent) viewOf(*cell.entity)->stopMotion();
}

// Parameters are taken by value, so the coroutine keeps its own copies after the caller has
// returned.
Routine completeLater(float time, bool isMade, PSwitchEntitiesCommand::Done done) {
    co_await seconds(time);
    done(isMade);
}

}

void PSwitchEntitiesCommand::execute(Cell& start, Cell* destination, Done done) {
    attempt.board.isGameFieldReadyToFill = false;
    if (!destination) return tapBonus(start, done);
    // Has to come before isRightSwitch, which really exchanges the pieces. One of the cells may
    // still be a gap after this.
    if (whyNotSwap(start, destination) != SwapRefusal::NONE) return done(false);
    if (isRightSwitch(start, *destination))
        makeMove(start, *destination, std::move(done));
    else
        refuse(start, *destination, done);
}

void PSwitchEntitiesCommand::tapBonus(Cell& cell, const Done& done) {
    if (!isBonusOn(cell) || cell.entity->isBonusActive()) return done(false); // one that fires anyway costs no move
    // A null second cell marks the move as a tap.
    attempt.history.switchHistory.addSwitchPair(&cell, nullptr);
    dropMatchesInARow();
    ingredientsSolver.checkIngredientsAfterSwitch(std::array{&cell});
    done(true);
}

// Judged with the pieces really exchanged; then they go back.
bool PSwitchEntitiesCommand::isRightSwitch(Cell& start, Cell& destination) {
    swapEntitiesInCells(start, destination);
    // Both directions are asked because either piece may be the special one. A rainbow swapped
    // with a gem passes: the rainbow has a usable partner, and the gem is no bonus. With an
    // ingredient instead of the gem, the rainbow's side fails and the move is refused.
    const bool isRight = isBonusOn(start) || isBonusOn(destination)
                             ? !isWrongSwitchForBonus(start, destination) && !isWrongSwitchForBonus(destination, start)
                             : isMatchAfterSwitch(start, destination);
    // makeMove exchanges the pieces itself; left exchanged here, they would end up back where they
    // began.
    swapEntitiesInCells(start, destination);
    return isRight;
}

// A special piece goes anywhere; only a rainbow needs something to take its colour from.
bool PSwitchEntitiesCommand::isWrongSwitchForBonus(const Cell& first, const Cell& second) const {
    if (!isBonusOn(first)) return false;
    const Entity& bonus = *first.entity;
    if (bonus.isBonusActive()) return true;
    return bonus.bonusType() == BonusTypes::RAINBOW &&
           (!second.entity || isIngredient(*second.entity) || isCookie(*second.entity) || isAdditionalMovesBonus(*second.entity));
}

bool PSwitchEntitiesCommand::isMatchAfterSwitch(Cell& start, Cell& destination) {
    if (isLocked(start)) return false;
    std::vector<RawCombination> regions;
    // Either cell may complete a match, so the regions of both are collected, and a single one
    // that the comparer keeps is enough. A gap or a piece that is no gem adds nothing.
    for (Cell* cell : {&destination, &start})
        if (isContainGem(cell)) std::ranges::copy(searcher.getRawCombinationsByColor(*cell), std::back_inserter(regions));
    return !comparer.compareAndNormalizeRawCombination(regions).empty();
}

void PSwitchEntitiesCommand::refuse(Cell& start, Cell& destination, const Done& done) {
    if (isLocked(start) || isLocked(destination)) {
        // Locked cells get no swap-back effect, and the answer comes from a routine instead of
        // from inside execute.
        attempt.startRoutine(completeLater(0, false, done));
        return;
    }
    SwitchBackEffect effect;
    showAndBlock(effect, start, destination);
    // Reported at once, while both cells stay blocked for the duration of the effect.
    done(false);
}

void PSwitchEntitiesCommand::makeMove(Cell& start, Cell& destination, Done done) {
    SwitchEffect passing;
    CombineBonusesEffect merging;
    // The cast gives both branches one type, without which the conditional would not compile.
    ISwitchEffect& effect = isBonusOn(start) && isBonusOn(destination) ? static_cast<ISwitchEffect&>(merging) : passing;
    // Shown before the exchange, so the effect still finds each piece in its old cell.
    showAndBlock(effect, start, destination);
    start.isSwitched = destination.isSwitched = true;
    // The model is final from here on; history and ingredients below already see the pieces in
    // their new cells.
    swapEntitiesInCells(start, destination);
    setEntityParent(start);
    setEntityParent(destination);

    attempt.history.switchHistory.addSwitchPair(&start, &destination);
    dropMatchesInARow();
    ingredientsSolver.checkIngredientsAfterSwitch(std::array{&destination, &start});
    attempt.startRoutine(completeLater(effect.getEffectDuration(), true, std::move(done)));
}

void PSwitchEntitiesCommand::showAndBlock(ISwitchEffect& effect, Cell& start, Cell& destination) {
    stopAnimations(start);
    stopAnimations(destination);
    effect.show(start, destination);
    // The block lasts exactly as long as the effect and needs no call to lift it.
    for (Cell* cell : {&start, &destination})
        blockCellForAWhile(*cell, blockInitiator, BlockPurpose::ALL, effect.getEffectDuration());
}

// Called for accepted taps and swaps only, so a refused move leaves both counters as they are.
void PSwitchEntitiesCommand::dropMatchesInARow() { attempt.history.matchesInARow = attempt.history.matchesThreeInRow = 0; }
