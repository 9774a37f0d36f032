// Looks for the player's next move on a settled board: the best one becomes the hint. Without any, the board is dead.
#pragma once

#include "board/engine/command.h"
#include "board/matching/match_searcher.h"

// Run with true, it lists every move; with false, those that share cells are thinned out.
class SearchMatchesCommand final : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;

private:
    Combination chooseBonusHint() const;
    void addPartner(Combination& hint, std::span<Cell* const> usableBonuses) const;

    MatchSearcher matchSearcher;
    Combination previousHint;
};
