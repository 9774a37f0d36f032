/*
 * Turns random cells into the bought bonuses and completes within the same call.
 */
#include "board/boosters/show_end_game_boost_command.h"

#include "board/attempt.h"
#include "board/model/common_use_methods.h"
#include "board/model/entity_pool.h"

void ShowEndGameBoostCommand::execute(const std::vector<BonusTypes>& bought, Done done) {
    for (const BonusTypes type : bought) {
        if (type == BonusTypes::NONE) continue;
        // Without a suitable cell this bonus is passed over and the loop goes on.
        if (Cell* cell = CommonUseMethods::getRandomCellForEndGameBooster(attempt.board))
            attempt.pieces.tryToModifyCellEntityAsBonus(*cell, type);
    }
    done();
}
