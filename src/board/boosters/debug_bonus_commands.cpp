#include "board/boosters/debug_bonus_commands.h"

#include "board/i_level_controller.h"
#include "board/model/common_use_methods.h"
#include "board/model/entity_pool.h"

void AddDebugBonusRandomlyCommand::execute(BonusTypes type, Done done) {
    if (Cell* cell = CommonUseMethods::getRandomCellForEndGameBooster(*controller->levelModel))
        controller->entityPool->tryToModifyCellEntityAsBonus(*cell, type);
    done();
}

void AddDebugBonusAtPositionCommand::execute(Cell& cell, EntityTypes type, int subtype, Done done) {
    if (type == EntityTypes::GEM)
        controller->entityPool->tryToModifyCellEntity(cell, static_cast<GemColors>(subtype));
    else
        controller->entityPool->tryToModifyCellEntityAsBonus(cell, static_cast<BonusTypes>(subtype));
    done();
}
