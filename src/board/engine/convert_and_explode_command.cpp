#include "board/engine/convert_and_explode_command.h"

#include "board/engine/command_flow_controller.h"
#include "board/matching/combination_exploder.h"
#include "board/matching/key_chest_combination_finder.h"
#include "board/model/coins_award_config.h"
#include "board/model/level_history.h"
#include "board/refill/predictors.h"
#include "board/view/cell_view.h"
#include "board/view/coin_flights.h"
#include "board/view/entity_view.h"
#include "board/view/fly_targets_view.h"
#include "board/view/shake_effect.h"
#include "board/view/sound_helper.h"
#include "core/game_parameters.h"
#include "core/player_field_behaviour.h"
#include "core/session.h"

#include <algorithm>

namespace {

constexpr std::size_t PLAIN_MATCH_SIZE = 3; // larger plain ones go without pictures and sound

void showMatchBursting(std::span<Cell* const> cells) {
    if (!cells.front()->view) return;
    Vec3 middle;
    for (const Cell* cell : cells) middle = middle + getViewPosition(*cell) * (1 / static_cast<float>(cells.size()));
    for (const Cell* cell : cells) viewOf(*cell)->drawTogether(middle);
    showRecoil(cells, CellView::TIME_TO_DRAW_TOGETHER);
}

// What the player makes by their own swaps is counted.
void recordCombinationConvertion(const SwitchPair& cells, BonusTypes type) {
    if (!cells.startCell || !cells.destinationCell) return;
    const auto count = [](std::string_view name) { service<IPlayerFieldBehaviourManager>().addValue(name, 1); };
    switch (type) {
    case BonusTypes::SIMPLE: return count("assembledMatch3");
    case BonusTypes::ROCKET_V:
    case BonusTypes::ROCKET_H: return count("assembledRocket");
    case BonusTypes::GLIDER: return count("assembledGlider");
    case BonusTypes::BOMB: return count("assembledBomb");
    case BonusTypes::RAINBOW: return count("assembledRainbow");
    default: return;
    }
}

} // namespace

PConvertAndExplodeCommand::PConvertAndExplodeCommand(Attempt& attempt) : Command(attempt) {
    bonusBehaviourRunner.onActivateBonus.add([this](const Entity& bonus) { showCoinsAward(bonus); });
}

void PConvertAndExplodeCommand::execute(Done done) {
    LevelModel& model = attempt.board;
    attempt.history.gamefieldStateHistory.rememberAndCompareFieldState(model.getAllCells());
    findAndConvertCombinations();
    bonusBehaviourRunner.checkIfBonusesReadyToActivate();
    model.resetAllIgnoreAttributes();
    attempt.flow.hideHintsOnField();

    // The refill plans with the destroyed pieces still in their places.
    GFF_BasePredictor::sendPrediction(model);
    model.removeDestroyedEnities();
    releaseSwitchedCells();
    ingredientsSolver.checkIngredientsFall();
    done();
}

void PConvertAndExplodeCommand::findAndConvertCombinations() {
    LevelModel& model = attempt.board;
    std::vector<Combination> combinations = comparer.compareAndNormalizeRawCombination(searcher.findAllRawCombinations());
    if (!combinations.empty()) model.isGameFieldReadyToFill = false;
    findAndExplodeKeyChest();
    for (Combination& combination : combinations) {
        const SwitchPair cells = findStartAndDestinationCells(combination);
        attempt.history.matchesInARow++;
        recordCombinationConvertion(cells, combination.type);
        if (combination.type == BonusTypes::SIMPLE) {
            attempt.history.matchesThreeInRow++;
            destroyCombination(combination);
        } else
            convertCombination(combination, cells);
        cleanSwitchPairHistory(combination);
    }
    GFF_BasePredictor::predict(model.getAllCells());
}

void PConvertAndExplodeCommand::findAndExplodeKeyChest() {
    for (const auto [key, chest] : KeyChestCombinationFinder::findCombinations(attempt.board))
        for (Cell* cell : {key, chest}) {
            if (cell->isCellDamaged()) continue;
            if (isContainModifier(*cell, CellModifierTypes::CHEST)) attempt.history.chestCounter++;
            cell->tryToDamage(GemColors::NONE, EntityExplosionTypes::KEY_CHEST, false);
        }
}

// The swap that made the match; in a cascade, the first of its cells that has changed since the last step.
SwitchPair PConvertAndExplodeCommand::findStartAndDestinationCells(const Combination& combination) const {
    const ILevelHistory& history = attempt.history;
    const std::vector<Cell*>& cells = combination.cellsForConvertation;
    for (const SwitchPair& pair : history.switchHistory.getSwitchPairs())
        if (std::ranges::any_of(cells, [&](const Cell* cell) { return pair.contains(cell); })) return pair;

    const std::vector<GridPosition> updated = history.gamefieldStateHistory.getListUpdatedCells();
    SwitchPair changed;
    const auto first = std::ranges::find_if(
        cells, [&](const Cell* cell) { return std::ranges::find(updated, cell->positionInModel) != updated.end(); });
    if (first != cells.end()) changed.startCell = *first;
    return changed;
}

void PConvertAndExplodeCommand::destroyCombination(const Combination& combination) {
    const std::vector<Cell*>& area = combination.cellsForConvertation;
    explodeCalculatedRegion(attempt.board, area);
    const float explosionTime = GameSession::getGameParams().getFloatValue(GameParametersKeys::GEM_EXPLOSION_TIME);
    for (Cell* cell : area) blockCellForAWhile(*cell, blockInitiator, BlockPurpose::ALL, explosionTime);
    if (area.size() != PLAIN_MATCH_SIZE) return;
    showMatchBursting(area);
    SoundHelper::playMachSound(attempt.history.matchesThreeInRow);
}

void PConvertAndExplodeCommand::convertCombination(Combination& combination, const SwitchPair& cells) {
    combinationMultiplier.checkMultiplierIncrementation(combination);
    combinationMultiplier.tryToApplyMultiplierToCombination(combination);
    converter.updateCellForConvertation(combination, cells.destinationCell, cells.startCell);
    converter.convertCombinationByType(combination);
    for (const Cell* cell : combination.cellsForConvertation)
        if (cell->view) viewOf(*cell)->leaveWhole();
    combinationMultiplier.checkAndRemoveCombinationFromMap(combination);
}

// A swap with a rainbow stays on record: the rainbow will ask for its partner when it fires. One that made a rainbow is used up.
void PConvertAndExplodeCommand::cleanSwitchPairHistory(const Combination& combination) {
    SwitchHistory& history = attempt.history.switchHistory;
    const auto holdsRainbow = [&](const Cell* cell) {
        return isContainBonus(cell) && isCurrentBonus(*cell->entity, BonusTypes::RAINBOW) &&
               std::ranges::find(combination.cellsForConvertation, cell) == combination.cellsForConvertation.end();
    };
    const bool isKept = std::ranges::any_of(history.getPairsByCombination(combination), [&](const SwitchPair& pair) {
        return holdsRainbow(pair.startCell) || holdsRainbow(pair.destinationCell);
    });
    if (!isKept) history.clearPairByCombination(combination);
}

void PConvertAndExplodeCommand::releaseSwitchedCells() {
    for (Cell* cell : attempt.board.getAllCells())
        if (!getBlockStatus(*cell, BlockPurpose::SWITCHING)) cell->isSwitched = false;
}

void PConvertAndExplodeCommand::showCoinsAward(const Entity& bonus) {
    if (!attempt.level.isLevelCompleted) return;
    const int coins = CoinsAwardConfig::getCoinsForBonus(bonus.bonusType());
    GameSession::Instance()->AddFreeCoins(coins);
    if (bonus.viewComponent)
        attempt.flights.coins().flyCoinsFromField(bonus.viewComponent->object().position(), coins, bonus.bonusType());
}
