// What a board is worth to a player: matches that stand, moves that would make one, and the reach of a blast.
#include "board.h"
#include "board/matching/combination_comparer.h"
#include "board/matching/explosion_patterns.h"
#include "board/matching/field_combination_searcher.h"
#include "board/matching/match_searcher.h"
#include "board/model/common_use_methods.h"
#include "engine/names.h"

#include <random>

namespace {

struct SearchedBoard : Board {
    using Board::Board;
    std::vector<Combination> matches() { return comparer.compareAndNormalizeRawCombination(searcher.findAllRawCombinations()); }
    bool hasMatchAt(std::initializer_list<Cell*> swapped) { // as a swap is judged
        return std::ranges::any_of(swapped, [&](Cell* cell) {
            return isContainGem(cell) &&
                   !comparer.compareAndNormalizeRawCombination(searcher.getRawCombinationsByColor(*cell)).empty();
        });
    }

    FieldCombinationSearcher searcher{model()};
    CombinationComparer comparer{model()};
    MatchSearcher moves{model()};
};

std::string print(const Cell* cell) {
    return cell ? std::to_string(cell->positionInModel.x) + "," + std::to_string(cell->positionInModel.y) : "none";
}
std::string print(const std::vector<Cell*>& cells) {
    std::string text;
    for (const Cell* cell : cells) text += (text.empty() ? "" : " ") + print(cell);
    return text;
}
std::string printMatches(const std::vector<Combination>& combinations) {
    std::string text;
    for (const Combination& match : combinations) {
        text += (text.empty() ? "" : "; ") + std::string(nameOf(match.type)) + " " + print(match.cellsForConvertation);
        if (match.cellForConvertationInType) text += " at " + print(match.cellForConvertationInType);
    }
    return text;
}
std::string printMoves(const std::vector<Combination>& combinations) {
    std::string text;
    for (const Combination& move : combinations)
        text += (text.empty() ? "" : "; ") + std::string(nameOf(move.type)) + " " + print(move.cellsForConvertation) + " by " +
                print(move.targetCell) + " to " + print(move.cellToSwitch);
    return text;
}

} // namespace

TEST(Matches, EveryShapeBecomesItsSpecialPieceAndTakesTheRestOfItsRegion) {
    const std::pair<const char*, const char*> CASES[] = {
        {"r r r r r", "RAINBOW 0,0 1,0 2,0 3,0 4,0 at 2,0"},
        {"r r r \n r . . \n r . .", "BOMB 0,0 0,1 0,2 1,0 2,0 at 0,0"},
        {"r r r \n . r . \n . r . \n . r .", "BOMB 0,0 1,0 2,0 1,1 1,2 1,3 at 1,0"},
        {". r . \n r r r \n . r .", "BOMB 0,1 1,0 1,1 1,2 2,1 at 1,0"},
        {"r r r \n r r .", "GLIDER 0,0 1,0 2,0 0,1 1,1 at 1,0"},
        {"r r r r \n r r . .", "ROCKET_V 0,0 1,0 2,0 3,0 0,1 1,1 at 1,0"},
        {"r \n r \n r \n r", "ROCKET_H 0,0 0,1 0,2 0,3 at 0,1"},
        {"r r . . \n r r . . \n . r r r", "BOMB 1,0 1,1 1,2 2,2 3,2 0,0 0,1 at 1,2"},
        {"r r r \n r r r \n r r r", "BOMB 0,0 1,0 2,0 1,1 1,2 0,1 2,1 0,2 2,2 at 1,0"},
        {". r r \n r r .", ""},
        {"r r \n r .", ""},
        {"r r * y y", "SIMPLE 0,0 1,0 2,0; SIMPLE 2,0 3,0 4,0"},
        {"r r r * y y y", "ROCKET_V 0,0 1,0 2,0 3,0 at 1,0; ROCKET_V 3,0 4,0 5,0 6,0 at 4,0"},
        {"r r r . y y y y", "ROCKET_V 4,0 5,0 6,0 7,0 at 5,0; SIMPLE 0,0 1,0 2,0"}, // the strongest first
        {"r r'i1 r", "SIMPLE 0,0 1,0 2,0"},
        {"r r'w1 r", ""},
        {"r'w1 * r y", ""},
        {"r r r \n\n -/R - -", "SIMPLE 0,0 1,0 2,0"}, // walls don't part a match
    };
    for (const auto& [board, expected] : CASES) EXPECT_EQ(printMatches(SearchedBoard(board).matches()), expected) << board;
}

TEST(Matches, OneFallingPieceSpoilsTheWholeMatch) {
    SearchedBoard board("r r r r \n r r . .");
    board.at(1, 1).entity->behaveComponent.isTweenFalling = true;
    EXPECT_EQ(printMatches(board.matches()), "");
}

TEST(Matches, AroundOneCellOnlyItsOwnRegionsCount) {
    SearchedBoard board("r r r y y y");
    const auto regions = board.searcher.getRawCombinationsByColor(board.at(4, 0));
    EXPECT_EQ(printMatches(board.comparer.compareAndNormalizeRawCombination(regions)), "SIMPLE 3,0 4,0 5,0");
}

TEST(Matches, AMulticolourGemAlsoMatchesWhatLiesBeyondAnotherOne) {
    SearchedBoard board("r y \n * b \n * y");
    const auto regions = board.searcher.getRawCombinationsByColor(board.at(0, 2));
    EXPECT_EQ(printMatches(board.comparer.compareAndNormalizeRawCombination(regions)), "SIMPLE 0,0 0,1 0,2");
}

TEST(PossibleMoves, AreFoundInBoardOrderStrongestShapeFirst) {
    const std::pair<const char*, const char*> CASES[] = {
        {"r r y r", "SIMPLE 1,0 3,0 0,0 by 3,0 to 2,0; SIMPLE 3,0 1,0 0,0 by 3,0 to 2,0"},
        {"r y r r y r", "SIMPLE 0,0 2,0 3,0 by 0,0 to 1,0; SIMPLE 2,0 3,0 5,0 by 5,0 to 4,0; "
                        "SIMPLE 3,0 5,0 2,0 by 5,0 to 4,0; SIMPLE 5,0 3,0 2,0 by 5,0 to 4,0"},
        {"r * y r", "SIMPLE 3,0 1,0 0,0 by 3,0 to 2,0"},
        {"y r b \n r b r \n b m y", "SIMPLE 0,1 1,0 2,1 by 1,0 to 1,1; SIMPLE 2,1 1,0 0,1 by 1,0 to 1,1"},
        {"y r b \n r'i1 b r \n b m y", "SIMPLE 0,1 1,0 2,1 by 1,0 to 1,1; SIMPLE 2,1 1,0 0,1 by 1,0 to 1,1"},
        {"y r'i1 b \n r b r \n b m y", ""},
        {"y r b \n r'w1 b r \n b m y", ""},
        {"y r b \n r b r \n b m y \n\n - - - \n - w1 - \n - - -", ""},
        {"y r b \n r b r \n b m y \n\n - -/D - \n - - - \n - - -", ""},
        {"y b r \n r r . \n b m g", "SIMPLE 2,0 1,1 0,1 by 2,0 to 2,1"},
        {"y b m g y \n b m r b g \n r r b r y \n m g r m b \n y b g y m",
         "BOMB 1,2 3,2 0,2 2,3 2,1 by 3,2 to 2,2; BOMB 2,1 2,3 3,2 1,2 0,2 by 3,2 to 2,2; "
         "BOMB 2,3 2,1 1,2 0,2 3,2 by 3,2 to 2,2; BOMB 3,2 2,3 2,1 1,2 0,2 by 3,2 to 2,2"},
        {"m m y r r \n y g b r m \n r m b m g \n y g g r b \n m m y b r", // its only move has nothing diagonal to begin with
         "SIMPLE 3,0 3,1 3,3 by 3,3 to 3,2; SIMPLE 3,1 3,3 3,0 by 3,3 to 3,2; SIMPLE 3,3 3,1 3,0 by 3,3 to 3,2"},
    };
    for (const auto& [board, expected] : CASES)
        EXPECT_EQ(printMoves(SearchedBoard(board).moves.findAllPossiblesCombinationsOnField(true)), expected) << board;
}

TEST(PossibleMoves, ThinnedOutEachSwapIsListedOnce) {
    SearchedBoard board("r y r r y r");
    std::string unfiltered;
    board.moves.sendAllPossibleCombinations.add([&](const auto& all) { unfiltered = std::to_string(all.size()); });
    EXPECT_EQ(printMoves(board.moves.findAllPossiblesCombinationsOnField(false)), "SIMPLE 0,0 2,0 3,0 by 0,0 to 1,0");
    EXPECT_EQ(unfiltered, "4");
}

TEST(PossibleMoves, OfOneCell) {
    const auto find = [](std::string_view text, GridPosition at) {
        SearchedBoard board(text);
        const Combination* move = board.moves.findCombinationByCell(at);
        return move ? printMoves({*move}) : "";
    };
    EXPECT_EQ(find("r r y r", {0, 0}), "SIMPLE 0,0 1,0 3,0 by 3,0 to 2,0");
    EXPECT_EQ(find("r r y r", {2, 0}), "");
    for (const GridPosition at : {GridPosition{0, 1}, {1, 1}, {2, 0}, {3, 1}, {4, 1}})
        EXPECT_TRUE(find("y b r m y \n r r y r r \n b g y m b \n m y b g m", at).starts_with("RAINBOW"));
}

// Wherever a swap of two neighbours makes a match, it is taken, and the search finds a move, and nowhere else.
TEST(PossibleMoves, AgreeWithTryingEverySwap) {
    std::mt19937 random(2026);
    const auto chance = [&](int oneIn) { return random() % oneIn == 0; };
    const auto number = [&](int low, int high) { return low + static_cast<int>(random() % (high - low + 1)); };

    int boards = 0, dead = 0;
    while (boards < 1000) {
        const int columns = number(4, 9), rows = number(4, 9), colors = number(4, 6);
        std::string pieces, walls;
        for (int row = 0; row < rows; row++, pieces += "\n", walls += "\n")
            for (int column = 0; column < columns; column++) {
                const bool isHole = chance(25);
                if (isHole || chance(25))
                    pieces += isHole ? "_ " : ". ";
                else
                    pieces += std::string(1, chance(20) ? '*' : "rybmgp"[number(0, colors - 1)]) +
                              (chance(10) ? std::string("'") + "icw"[number(0, 2)] + "1 " : " ");
                walls += isHole ? "_ " : chance(12) ? std::string("-/") + "LRUD"[number(0, 3)] + " " : "- ";
            }

        SearchedBoard board(pieces + "\n" + walls);
        if (!board.matches().empty()) continue;
        boards++;

        bool hasMove = false;
        for (Cell* cell : board.model().getAllCells())
            for (const Directions side : {Directions::RIGHT, Directions::DOWN}) {
                Cell* other = board.model().getCell(cell->positionInModel + step(side));
                const auto canMove = [](const Cell* c) { return !c->entity || canBeSwiched(*c->entity); };
                if (!other || !canMove(cell) || !canMove(other) || CommonUseMethods::isWallOnPath(*cell, *other)) continue;
                std::swap(cell->entity, other->entity);
                const bool isMatch = !board.matches().empty();
                EXPECT_EQ(board.hasMatchAt({cell, other}), isMatch) << pieces << "\n" << walls;
                hasMove |= isMatch;
                std::swap(cell->entity, other->entity);
            }
        dead += !hasMove;
        ASSERT_EQ(!board.moves.findAllPossiblesCombinationsOnField(true).empty(), hasMove) << pieces << "\n" << walls;
    }
    EXPECT_GT(dead, 30); // the boards tell both answers apart
}

TEST(BlastAreas, OfEveryPieceAndPair) {
    const auto reach = [](std::string_view text, GridPosition from, PatternParameter parameter = {}) {
        Board board(text);
        Cell& cell = board.at(from.x, from.y);
        return print(PatternsOfExplosions::getExplodePatternByType(cell)->getExplodeAreaByPattern(cell, parameter));
    };
    const auto count = [](std::string_view cells) { return std::ranges::count(cells, ','); };
    const auto full = [](int columns, int rows, GridPosition at, const std::string& piece) {
        std::string text;
        for (int row = 0; row < rows; row++, text += "\n")
            for (int column = 0; column < columns; column++) text += at == GridPosition{column, row} ? piece + " " : "r ";
        return text;
    };
    EXPECT_EQ(reach(full(5, 5, {0, 0}, "B"), {0, 0}), "1,0 2,0 0,1 1,1 2,1 0,2 1,2");
    EXPECT_EQ(reach(full(5, 5, {2, 2}, "G"), {2, 2}), "2,1 1,2 3,2 2,3");
    EXPECT_EQ(reach(full(3, 3, {0, 0}, "G&G"), {0, 0}), "1,0 0,1 1,1");
    EXPECT_EQ(count(reach(full(7, 7, {3, 3}, "H&V"), {3, 3})), 13);
    EXPECT_EQ(count(reach(full(7, 7, {3, 3}, "H&B"), {3, 3})), 33);

    std::string bombs = full(9, 9, {4, 4}, "B&B");
    EXPECT_EQ(count(reach(bombs, {4, 4})), 37);
    bombs[bombs.find("B&B") + 4] = '_'; // what only the bomb beside the hole would reach stays
    const std::string cut = reach(bombs, {4, 4});
    EXPECT_EQ(count(cut), 33);
    for (const char* spared : {"7,3", "7,4", "7,5"}) EXPECT_EQ(cut.find(spared), cut.npos);

    // A line ends with the first bare cookie.
    EXPECT_EQ(reach("r H r c2 r r r", {1, 0}, false), "1,0 0,0 2,0 3,0");
    EXPECT_EQ(reach("r H _ c2'i1 r r r", {1, 0}, false), "1,0 0,0 3,0 4,0 5,0 6,0");

    // A colour that isn't there: the most frequent one, the first of equals.
    const char* rainbow = "R y y r b \n r y'w1 r b b";
    EXPECT_EQ(reach(rainbow, {0, 0}, GemColors::BLUE), "3,1 4,0 4,1");
    EXPECT_EQ(reach(rainbow, {0, 0}, GemColors::PINK), "0,1 2,1 3,0");
}
