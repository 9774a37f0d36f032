#include "board_game.h"

namespace {

TEST(LevelHistory, TellsWhichCellsHaveChanged) {
    auto game = play(R"(
        r y b
        y r r
        r g y
    )");
    game->flow().stop();
    auto& state = game->controller->levelHistory().gamefieldStateHistory;
    const auto changed = [&] {
        state.rememberAndCompareFieldState(game->model().getAllCells());
        return state.getListUpdatedCells();
    };
    using Positions = std::vector<GridPosition>;
    EXPECT_EQ(Positions{}, changed());
    game->swap({0, 0}, {0, 1});
    EXPECT_EQ((Positions{{0, 0}, {0, 1}}), changed());
    game->frames(30);
    changed();
    game->empty({{2, 2}});
    EXPECT_EQ((Positions{{2, 2}}), changed());
    EXPECT_EQ(Positions{}, changed());
    game->cell({1, 1}).entity->behaveComponent.isLogicFalling = true;
    EXPECT_EQ((Positions{{1, 1}}), changed());
}

TEST(LevelHistory, CountsMovesAndWhatHappenedInThem) {
    LevelHistory history;
    std::vector<int> told;
    history.onChangeCountOfMoves.add([&](std::string event, int value) {
        EXPECT_EQ("ChangeCountMoves", event);
        told.push_back(value);
    });
    history.onWallpaperWasDamaged();
    EXPECT_EQ(nullptr, history.getCurrentTurnLevelMoveData());
    history.setMovesCount(2);
    history.nextMoveStarted();
    history.nextMoveStarted();
    history.onWallpaperWasDamaged();
    EXPECT_TRUE(history.getCurrentTurnLevelMoveData()->isWallpaperDamagedOnMove);
    history.nextMoveStarted(); // began together with the last one
    EXPECT_FALSE(history.getCurrentTurnLevelMoveData()->isWallpaperDamagedOnMove);
    history.addMoreMoves(5);
    EXPECT_EQ((std::vector{2, 1, 0, 5}), told);
    EXPECT_EQ(2, history.currentMoveIndex());
}

TEST(SwitchHistory, ForgetsPairsByWhatTheyTouch) {
    auto game = play("r y b g");
    const auto at = [&](int column) { return &game->cell({column, 0}); };
    SwitchHistory history;
    history.addSwitchPair(at(0), at(1));
    history.addSwitchPair(at(2), nullptr);
    history.addSwitchPair(at(2), at(3));
    EXPECT_EQ(GemColors::YELLOW, history.getSwitchPairs()[0].destinationCellGemColor);
    Combination match;
    match.cellsForConvertation = {at(1), at(2)};
    EXPECT_EQ(3u, history.getPairsByCombination(match).size());
    history.removePairsByCell(*at(3));
    match.cellsForConvertation = {at(1)};
    history.clearPairByCombination(match);
    EXPECT_EQ((std::vector{SwitchPair(at(2), nullptr)}), history.getSwitchPairs());
}

}
