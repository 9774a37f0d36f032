#include "board.h"
#include "board/matching/player_field_behaviour_manager.h"
#include "board/model/combination.h"

namespace {

Combination making(BonusTypes type) {
    Combination combination;
    combination.type = type;
    return combination;
}

}

TEST(PlayerFieldBehaviour, CountsByNameFromTheStartOfALevel) {
    PlayerFieldBehaviourManager behaviour;
    behaviour.addValue("assembledBomb", 1);
    const auto before = behaviour.collectedData();
    EXPECT_EQ(before->assembledBomb, 1);
    behaviour.addValue("noSuchCounter", 1);
    behaviour.startLevel();
    EXPECT_EQ(behaviour.collectedData()->assembledBomb, 0);
    EXPECT_EQ(before->assembledBomb, 1) << "whoever sends the old figures keeps them";
}

TEST(PlayerFieldBehaviour, CountsWhatThePlayerCouldDo) {
    struct Case {
        const char* board;
        int rocketRocket, rocketBomb;
    };
    for (const auto& [text, rocketRocket, rocketBomb] : {Case{"r V H y", 1, 0}, Case{"V B H r", 0, 1}, Case{"V r\nr B", 0, 0}}) {
        Board board(text);
        PlayerFieldBehaviourManager behaviour;
        const std::vector possible{making(BonusTypes::SIMPLE), making(BonusTypes::ROCKET_V)},
            prepared{making(BonusTypes::SIMPLE)};
        behaviour.recordPossibleCombinationsToPlayerBehaviourData(board.model(), possible, prepared);
        EXPECT_EQ(behaviour.collectedData()->match3OnField, 2);
        EXPECT_EQ(behaviour.collectedData()->possibleRocketOnField, 1);
        EXPECT_EQ(behaviour.collectedData()->readyRocketRocketOnField, rocketRocket) << text;
        EXPECT_EQ(behaviour.collectedData()->readyRocketBombOnField, rocketBomb) << text;
    }
}
