/*
 * Sets up the chosen level as it would be played and returns a sentence for each doubt: too many
 * goals for the panel, no possible move, or a match that stands already. An empty list means that
 * none of these was found.
 */
#include "app/level_doubts.h"

#include "app/played_level.h"
#include "board/matching/combination_comparer.h"
#include "board/matching/field_combination_searcher.h"

#include <algorithm>

namespace {

constexpr std::size_t GOALS_IN_PANEL = 2;

bool hasMatch(LevelModel& board) {
    FieldCombinationSearcher searcher(board);
    CombinationComparer comparer(board);
    return std::ranges::any_of(searcher.findAllRawCombinations(),
                               [&](const RawCombination& region) { return comparer.isMatch(region); });
}

}

std::vector<std::string> doubtsAbout(const LevelChoice& choice) {
    const PlayedLevel level(choice);
    std::vector<std::string> doubts;
    if (level.board().targets.levelTargets.size() > GOALS_IN_PANEL) doubts.push_back("levelTargets: the panel shows only two");
    // A lost level isn't searched for matches, so at most one of these two is told.
    if (level.end() == PlayedLevel::End::FAIL)
        doubts.push_back("gameField: no move can be dealt, and the level is lost as it begins");
    else if (hasMatch(level.board()))
        doubts.push_back("gameField: a match stands already as the level begins");
    return doubts;
}
