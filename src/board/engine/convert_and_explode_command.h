// What every step begins with: matches are found and become special pieces or go, keys open chests, special pieces fire.
#pragma once

#include "board/command.h"
#include "board/matching/combination_comparer.h"
#include "board/matching/combination_converter.h"
#include "board/matching/combination_multiplier.h"
#include "board/matching/field_combination_searcher.h"
#include "board/model/switch_history.h"
#include "board/obstacles/ingredients_fall_checker.h"
#include "board/specials/bonus_behaviour_runner.h"

class PConvertAndExplodeCommand final : public Command<CommandTypes::P_CONVERT_AND_EXPLODE> {
public:
    explicit PConvertAndExplodeCommand(Attempt& attempt);
    void execute(Done done) override;

private:
    void findAndConvertCombinations();
    void findAndExplodeKeyChest();
    SwitchPair findStartAndDestinationCells(const Combination& combination) const;
    void destroyCombination(const Combination& combination);
    void convertCombination(Combination& combination, const SwitchPair& cells);
    void cleanSwitchPairHistory(const Combination& combination);
    void releaseSwitchedCells();
    void showCoinsAward(const Entity& bonus);

    FieldCombinationSearcher searcher{attempt.board};
    CombinationComparer comparer{attempt.board};
    CombinationConverter converter{attempt.board};
    IngredientsFallCheckerComponent ingredientsSolver{attempt.board};
    CombinationMultiplier combinationMultiplier;
    BonusBehaviourRunner bonusBehaviourRunner{attempt};
    CellBlockInitiatorInfo blockInitiator;
};
