// A move of the player: two pieces change places if something comes of it, or a special piece is fired by a tap.
#pragma once

#include "board/command.h"
#include "board/matching/combination_comparer.h"
#include "board/matching/field_combination_searcher.h"
#include "board/obstacles/ingredients_fall_checker.h"

class ISwitchEffect;

class PSwitchEntitiesCommand final : public Command<CommandTypes::P_SWITCH_ENTITIES> {
public:
    using Command::Command;
    void execute(Cell& start, Cell* destination, Done done) override;

private:
    void tapBonus(Cell& cell, const Done& done);
    bool isRightSwitch(Cell& start, Cell& destination);
    bool isWrongSwitchForBonus(const Cell& first, const Cell& second) const;
    bool isMatchAfterSwitch(Cell& start, Cell& destination);
    void refuse(Cell& start, Cell& destination, const Done& done);
    void makeMove(Cell& start, Cell& destination, Done done);
    void showAndBlock(ISwitchEffect& effect, Cell& start, Cell& destination);
    void dropMatchesInARow();

    FieldCombinationSearcher searcher{attempt.board};
    CombinationComparer comparer{attempt.board};
    IngredientsFallCheckerComponent ingredientsSolver{attempt.board};
    CellBlockInitiatorInfo blockInitiator;
};
