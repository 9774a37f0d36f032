/*
 * Keeps the lessons of all levels in one constant table and turns its rows into step objects.
 * stepsForLevel() cuts out the neighbouring rows of a level, and makeStep() reads a row's cell
 * text against the board and picks the step class by the row's kind. The rows have to stay sorted
 * by level, because they are found by binary search, and a level's rows are handed out in the
 * order in which they stand. The cell texts keep a fixed pattern of two characters and a space, on
 * which all the parsing counts.
 */
#include "ui/tutorials/tutorial_table.h"

#include "board/i_level_controller.h"
#include "board/model/level_model.h"

#include <algorithm>

namespace {

using enum TaughtStep::Kind;
using enum TutorialPopup::Layout;
using enum InGameBoosterTypes;

// Stands for the whole board. cellsOf() compares with it before it parses, as there is no second
// character to read as a row. It suits only kinds that take the list as a whole: SWAP and TAP read
// their first places one by one.
constexpr std::string_view EVERY_CELL = "*";

// By level. The cells of a lesson and its words belong together: levels/lessons.tsv lays the pieces that they name.
constexpr TaughtStep STEPS[]{
    {1, SWAP, "51 52 42 62", "Swap these two, and three armchairs stand in a row!"},
    {1, SWAP, "44 54 53 55", "Upright counts too.\nLine up the cushions!", TOP},
    {1, LOOK_AT_GOALS, "", "Collect all of these to win!", MIDDLE},
    {1, LOOK_AT_MOVES, "", "These are your moves.\nMake them count!", MIDDLE},

    {3, SWAP, "72 82 81 80 83", "Four lamps in a line make a rocket!"},
    {3, SWAP, "83 73", "Swap it, and off it flies.\nThat's when it counts!", TOP},
    {3, SWAP, "47 46 36 56 66", "Now four armchairs side by side.", TOP},
    {3, TAP, "46", "A double tap starts a rocket\nwhere it stands.", TOP},

    {4, SWAP, "52 53 63 73 54 55", "Five cushions around a corner\nmake a bomb!"},
    {4, TAP, "55", "Tap it twice... and cover your ears!", TOP},

    {5, SWAP, "81 91 A1 90 A0", "Four lamps in a square\nfold into a paper glider."},
    {5, TAP, "91", "Tap it twice, and it fetches\na piece that you need."},
    {5, SWAP, "93 94 95 A4 A5", "One more! It takes a square:\na line makes a rocket.", TOP},
    {5, SWAP, "95 94", "A swap lets it fly, too.", TOP},

    {6, SWAP, "52 53 33 43 63 73", "Five armchairs in a row...\nthat must be a rainbow ball!"},
    {6, SWAP, "53 54", "Swap it with a cactus,\nand all cacti are yours!", TOP},

    {7, LOOK_AT_CELLS, "40 50 60 44 54 64 36 46 56 66 76 77 67 57 47 37 35 45 55 65 75 48 58 68",
     "The old parquet has to go.\nMatch pieces on it to lift it.", TOP},
    {7, SWAP, "51 50 40 60", "Armchairs first:\nthey stand right on it!"},

    {9, LOOK_AT_CELLS, "13 14 15 25 26 35 44 45 46 54 55 56 65 75 76 83 84 85", "Brrr! Frozen pieces can't be moved.", TOP},
    {9, SWAP, "33 23 22 24 25", "But they can be matched.\nThat breaks the ice!"},

    {10, SWAP, "52 53", "A bomb and a rocket?\nBring them together and see!"},
    {11, SWAP, "46 56", "A rainbow ball and a rocket?\nThat makes a lot of rockets!", TOP},
    {13, SWAP, "53 54", "Swap the two gliders,\nand a third one joins them!"},

    {14, LOOK_AT_CELLS, "50 51 52 53 35 75 26 46 66 86 57 48 58 68 36 37 38 76 77 78", "A match beside a crate breaks it!", TOP},
    {14, SWAP, "54 55 44 53 64 74", "Line up four lamps\nfor a rocket."},
    {14, SWAP, "54 55", "Now send the rocket\nthrough the middle!", TOP},

    {16, SELECT_BOOSTER, "", "Time for your oven mitten.\nTap it!", MIDDLE, HAMMER},
    {16, USE_BOOSTER, "54", "It hits whatever you choose.\nTap the crate!", BOTTOM, HAMMER},

    {18, SWAP, "53 54", "Swap the two bombs\nfor one very big bang!"},

    {21, LOOK_AT_CELLS, "30 50 70", "Teatime! Bring the teapots\ndown to the green arrows."},
    {21, SWAP, "42 52 51 53", "Clear the way under a teapot,\nand down it comes.", BOTTOM},

    {23, SELECT_BOOSTER, "", "No good move in sight?\nThe dice mix all pieces anew!", MIDDLE, DICE},
    {23, USE_BOOSTER, EVERY_CELL, "Now tap any piece\nto let them roll!", BOTTOM, DICE},

    {26, LOOK_AT_CELLS, "62 72 82 92 63 73 83 93 13 23 33 43 15 16 17 25 26 27 35 36 37 45 46 47 65 66 75 76 85 86 95 96",
     "Porcelain cats hide down here.\nMatch on the parquet to lift it!", TOP},
    {26, SWAP, "82 83 84 73 74", "Start here:\nfour armchairs in a square."},

    {29, LOOK_AT_CELLS, "53 44 54 64 55 35 45 65 75 26 36 46 66 76 86 17 27 37 47 57 67 77 87 97 18 28 38 48 68 78 88 98",
     "Chained pieces can't be moved.", TOP},
    {29, SWAP, "41 51 50 52 53", "Match them where they are: first\nthe chain goes, then the piece."},

    {31, SWAP, "53 54", "Swap these two,\nand bombs go off everywhere!"},

    {32, SELECT_BOOSTER, "", "All aboard!\nThe toy train hits a whole row.", MIDDLE, TRAIN},
    {32, USE_BOOSTER, "55", "Tap here, and it rolls\nthrough the whole row!", TOP, TRAIN},

    {37, SELECT_BOOSTER, "", "Fireworks hit a whole column.\nTake them!", MIDDLE, FIREWORKS},
    {37, USE_BOOSTER, "56", "Tap here, and they clear\nthe whole column!", TOP, FIREWORKS},

    {38, LOOK_AT_CELLS, "52 43 53 63 16 96 17 97 18 98 27 28 34 35 36 37 38 44 46 47 48 55 58 64 66 67 68 74 75 76 77 78 87 88",
     "Tiles lie over the parquet.\nMatch on them to lift the tiles first.", TOP},
    {38, SWAP, "54 55 45 65 56 57", "Armchairs around a corner:\na bomb lifts a lot at once.", TOP},

    {49, LOOK_AT_CELLS, "06 17 28 37 46 60 71 82 91 A0", "Magic doors! What falls into one\ncomes out of its partner.", MIDDLE},
    {49, SWAP, "83 84 73 74 93 94 82 28", "Make a match,\nand watch the pieces travel.", TOP},

    {70, LOOK_AT_CELLS,
     "45 55 65 46 56 66 47 57 67 12 13 14 15 16 17 22 23 24 25 26 27 32 34 35 36 37 72 74 75 76 77 82 83 84 85 86 87 92 93 94 95 "
     "96 97",
     "Who shut all these windows?\nA match beside them breaks them.", TOP},
    {70, SWAP, "57 56", "Two bombs will let some air in!", TOP},

    {101, LOOK_AT_CELLS, "17 27 28 47 48 67 68 87 88 97", "A bottle breaks when its own\ncolour is matched beside it.", TOP},
    {101, SWAP, "46 56 47 57 48 58 66 67 68", "Red beside red...\nand out comes a surprise!", TOP},

    {141, LOOK_AT_CELLS, "36 46 37 47 66 76 67 77 10 11 14 15 20 21 24 25 80 81 84 85 90 91 94 95",
     "Baskets full of candles!\nMatch beside them to take some."},
    {141, SWAP, "56 55 45 65", "Take the first candles!", TOP},

    {161, LOOK_AT_CELLS, "31 72 14 54 95 26 87", "Who wants pie? Each colour\nmatched beside it takes a slice.", TOP},
    {161, SWAP, "33 32 31 22 42", "Start with red. When the pie\nis gone, hold on tight!"},

    {181, LOOK_AT_CELLS, "33 43 42 52 62 63 73 10 20 30 70 80 90 11 21 31 71 81 91 12 22 82 92 13 93 24 34 74 84 15 45 65 95 56",
     "Snow lies on thick ice:\nthat takes two matches to melt.", BOTTOM},
    {181, SWAP, "55 54 52 53 44 64", "A bomb of armchairs\nwarms things up."},

    {242, LOOK_AT_CELLS, "02 03 04 14 15 24 33 34 44 45 64 65 73 74 84 94 95 A2 A3 A4",
     "This wallpaper grows!\nTear some off in every move.", BOTTOM},
    {242, SWAP, "52 53 43 63 44 64", "A match beside it tears it down."},

    {310, LOOK_AT_CELLS, "94 85 76 96 67 87 58 78 98", "Patchwork flowers\ngo with every colour.", TOP},
    {310, SWAP, "64 65 55 75 85 76", "Three armchairs and a flower:\nthat's four in a row!", TOP},

    {351, LOOK_AT_CELLS, "42 52 62 53 54 55", "Abracadabra! Match beside a hat,\nand it gives you an apple.", BOTTOM},
    {351, SWAP, "50 51 41 61 62 52 42", "Lamps beside the hats, please!"},
};

// The text needs at least two characters, the column and then the row. The result is null where
// the board has no such cell, and callers have to expect that.
Cell* cellAt(std::string_view text, const LevelModel& board) {
    // "51" gives column 5, row 1, and "A0" gives column 10, row 0. A is the only letter with a
    // meaning: 'B' would come out as 66 - 48 = 18. A row has one digit, so it ends at 9.
    return board.getCell(text[0] == 'A' ? 10 : text[0] - '0', text[1] - '0');
}

}

std::span<const TaughtStep> stepsForLevel(int level) {
    // The search compares the level member alone. Level 1 gives its four rows, while level 2 has
    // none and gives an empty range. A row out of order could be missed, or hide others of its
    // level.
    const auto found = std::ranges::equal_range(STEPS, level, {}, &TaughtStep::level);
    // The span looks straight into the constant table, so it stays valid for as long as the
    // program runs and nobody has to free it.
    return {found.begin(), found.end()};
}

std::vector<Cell*> cellsOf(const TaughtStep& step, const LevelModel& board) {
    if (step.cells == EVERY_CELL) {
        const auto& all = board.getAllCells();
        // The board's own list is copied as it is, in its order. Unlike the parsed list below, it
        // isn't filtered here.
        return {all.begin(), all.end()};
    }
    std::vector<Cell*> cells;
    // Each step of three skips two characters and a space: "51 52 42 62" has 11 characters, so i
    // is 0, 3, 6 and 9, which makes four cells. One space too many would shift every cell after
    // it. An empty text gives no cells.
    for (std::size_t i = 0; i < step.cells.size(); i += 3)
        if (Cell* cell = cellAt(step.cells.substr(i, 2), board)) cells.push_back(cell);
    return cells;
}

// The step is only made here, not started, and belongs to the caller. It keeps a reference to the
// tools and bare pointers to this board's cells, so both have to outlive its use.
std::unique_ptr<BaseTutorialStep> makeStep(const TaughtStep& step, TutorialTools& tools) {
    const LevelModel& board = tools.level.levelModel();
    std::vector<Cell*> cells = cellsOf(step, board);
    // Reads the text and not the list above. There a missing cell is left out and the later ones
    // move up, so a swap could get the wrong pair. In "53 54" place 1 begins at character 3 and
    // gives 54.
    const auto at = [&](std::size_t place) { return cellAt(step.cells.substr(3 * place, 2), board); };
    // There is no default, so a compiler can warn when a new kind has no case. The null at the end
    // is for a value outside the enum.
    switch (step.kind) {
    // The pair is also the start of the list, so it is lit along with the other cells. at()
    // doesn't touch the list, so it may be moved away in the same call, whatever the order in
    // which the arguments are worked out.
    case SWAP: return std::make_unique<SwitchEntitiesStep>(tools, at(0), at(1), std::move(cells));
    // The null destination is what makes this step a double tap.
    case TAP: return std::make_unique<SwitchEntitiesStep>(tools, at(0), nullptr, std::move(cells));
    case LOOK_AT_CELLS: return std::make_unique<HighlightCellsStep>(tools, std::move(cells));
    // Rows of this kind and the next have an empty cell text. The list is empty then, and the step
    // doesn't take it.
    case LOOK_AT_GOALS: return std::make_unique<HighlightUIStep>(tools, HighlightUIStep::UI::TARGETS);
    case LOOK_AT_MOVES: return std::make_unique<HighlightUIStep>(tools, HighlightUIStep::UI::MOVE_COUNTER);
    // The row's booster is HAMMER unless it names another, so a lesson about any other has to say
    // so in both its select row and its use row.
    case SELECT_BOOSTER: return std::make_unique<InGameBoosterSelectTutorialStep>(tools, step.booster);
    // With EVERY_CELL the list is the whole board, so the step's lock leaves every cell free.
    case USE_BOOSTER: return std::make_unique<InGameBoosterUseTutorialStep>(tools, std::move(cells), step.booster);
    }
    return nullptr;
}
