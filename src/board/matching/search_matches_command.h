// Looks for the player's next move on a settled board: the best one becomes the hint. Without any, the board is dead.
#pragma once

#include "board/command.h"
#include "board/matching/match_searcher.h"

// Unless it is to keep all combinations, those that share cells are thinned out.
class SearchMatchesCommand final : public Command<CommandTypes::SEARCH_MATCHES> {
public:
    using Command::Command;
    void execute(bool keepAllCombinations, Done done) override;

private:
    Combination chooseBonusHint() const;
    void addPartner(Combination& hint, std::span<Cell* const> usableBonuses) const;

    MatchSearcher matchSearcher{attempt.board};
    Combination previousHint;
};
