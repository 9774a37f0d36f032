// What the player's move sets off: the special piece that was swapped or tapped, or two of them made into one.
#pragma once

#include "board/engine/command.h"
#include "board/model/types.h"

#include <span>

class Cell;

// Takes the cells of the move after the swap, or the one that was tapped: std::vector<Cell*>.
class BonusActivationCommand : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;

private:
    void activate(std::span<Cell* const> cells) const;
    void merge(Cell& selectedCell, Cell& destinationCell) const;
};
