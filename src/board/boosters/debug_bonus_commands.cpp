/*
 * Changes pieces on the board at once through the attempt's pool and reports done in the same
 * call.
 */
#include "board/boosters/debug_bonus_commands.h"

#include "board/attempt.h"
#include "board/model/common_use_methods.h"
#include "board/model/entity_pool.h"

void AddDebugBonusRandomlyCommand::execute(BonusTypes type, Done done) {
    // Without a suitable cell nothing changes, but done is still called.
    if (Cell* cell = CommonUseMethods::getRandomCellForEndGameBooster(attempt.board))
        attempt.pieces.tryToModifyCellEntityAsBonus(*cell, type);
    done();
}

void AddDebugBonusAtPositionCommand::execute(Cell& cell, EntityTypes type, int subtype, Done done) {
    // The type decides how subtype is read: as a colour for gems, otherwise as a bonus type.
    if (type == EntityTypes::GEM)
        attempt.pieces.tryToModifyCellEntity(cell, static_cast<GemColors>(subtype));
    else
        attempt.pieces.tryToModifyCellEntityAsBonus(cell, static_cast<BonusTypes>(subtype));
    done();
}
