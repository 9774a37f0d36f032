// A move of the player: two pieces change places if something comes of it, or a special piece is fired by a tap.
#pragma once

#include "board/engine/command.h"
#include "board/matching/combination_comparer.h"
#include "board/matching/field_combination_searcher.h"
#include "board/obstacles/ingredients_fall_checker.h"

class ISwitchEffect;

// Takes the start cell and, for a swap, the destination: std::vector<Cell*>. Completes with whether the move was made.
class PSwitchEntitiesCommand : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;
    void clear() override;

private:
    void tapBonus(Cell& cell, const Success& success);
    bool isRightSwitch(Cell& start, Cell& destination);
    bool isWrongSwitchForBonus(const Cell& first, const Cell& second) const;
    bool isMatchAfterSwitch(Cell& start, Cell& destination);
    void refuse(Cell& start, Cell& destination, const Success& success);
    void makeMove(Cell& start, Cell& destination, Success success);
    void showAndBlock(ISwitchEffect& effect, Cell& start, Cell& destination);
    void dropMatchesInARow();

    std::unique_ptr<FieldCombinationSearcher> searcher;
    std::unique_ptr<CombinationComparer> comparer;
    std::unique_ptr<IngredientsFallCheckerComponent> ingredientsSolver;
    CellBlockInitiatorInfo blockInitiator{CellBlockInitiatorInfo::BlockedBy::Switching};
};
