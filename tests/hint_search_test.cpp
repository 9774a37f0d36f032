// The move that a hint shows, and whether the player has one at all.
#include "board_game.h"

namespace {

std::string print(std::vector<Cell*> cells) {
    std::ranges::sort(cells, {}, [](const Cell* cell) { return cell ? cell->positionInModel : GridPosition{-1, -1}; });
    std::string text;
    for (const Cell* cell : cells)
        if (cell)
            text += (text.empty() ? "" : " ") + std::to_string(cell->positionInModel.x) + "," +
                    std::to_string(cell->positionInModel.y);
    return text;
}

std::string search(BoardGame& game) {
    bool hasMove = false;
    game.flow().stop();
    game.controller->commandRunner().runCommand<CommandTypes::SEARCH_MATCHES>(
        true, [&](const SearchMatchesReturnObject& found) { hasMove = found.isSucess; });
    const std::string hint = print(game.controller->hintCombination.getAllCellsInCombination());
    EXPECT_EQ(hasMove, !hint.empty());
    return hint;
}

} // namespace

TEST(HintSearch, ChoosesTheStrongestMove) {
    const std::pair<const char*, const char*> CASES[] = {
        {"b m r y \n r r y b \n y b m g", "0,1 1,1 2,0 2,1"},
        // a line of four beats a square
        {"y r g m \n r b r r \n m y g b \n b p p y \n g p b p", "0,1 1,0 1,1 2,1 3,1"},
        // of equal ones the lower
        {"r r y r \n y b g m \n b m y g \n r r b r", "0,3 1,3 2,3 3,3"},
        // no swap: two special pieces side by side, even behind a wall; else the strongest alone
        {"r y B \n y b H \n b g m", "2,0 2,1"},
        {"r y B \n y b H \n b g m \n\n - - -/D \n - - - \n - - -", "2,0 2,1"},
        {"H y b \n y b g \n b g B", "2,2"},
        // nothing at all
        {"r y b \n y b g \n b g m", ""},
        {"r y b \n y R g \n b g m \n\n - - - \n - -/LRUD - \n - - -", ""},
        {"r y'i1 b \n y'i1 R g'i1 \n b g'c1 m", ""},
    };
    for (const auto& [board, expected] : CASES) EXPECT_EQ(search(*play(board)), expected) << board;
}

TEST(HintSearch, ARainbowKeepsItsPartnerAndPrefersAGoal) {
    auto game = play("b y b \n y R g \n b m b"); // no red gem, which is the goal
    const std::string first = search(*game);
    for (int i = 0; i < 10; i++) EXPECT_EQ(search(*game), first);

    game->cell({1, 2}).entity->subtype = static_cast<int>(GemColors::RED);
    EXPECT_EQ(search(*game), "1,1 1,2");
}
