#include "board/boosters/show_end_game_boost_command.h"

#include "board/i_level_controller.h"
#include "board/model/common_use_methods.h"
#include "board/model/entity_pool.h"

void ShowEndGameBoostCommand::execute(const std::vector<BonusTypes>& bought, Done done) {
    for (const BonusTypes type : bought) {
        if (type == BonusTypes::NONE) continue;
        if (Cell* cell = CommonUseMethods::getRandomCellForEndGameBooster(*controller->levelModel))
            controller->entityPool->tryToModifyCellEntityAsBonus(*cell, type);
    }
    done();
}
