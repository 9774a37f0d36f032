/*
 * Finds out which layer of a cell the hammer meets, damages it, and sets off a bonus if that is
 * what was hit. The choice in hammerHit is separate from the damage in execute, and
 * removeWallsAround also serves the line sweeps.
 */
#include "board/boosters/use_hammer_command.h"

#include "board/attempt.h"
#include "board/engine/command_flow_controller.h"
#include "board/model/level_model.h"
#include "board/model/obstacle_rules.h"
#include "board/model/obstacles_helper.h"
#include "board/view/cell_view.h"

#include <algorithm>

namespace {

// Permanent obstacles and those that do not reach onto the cell itself are passed over.
bool hasToStrike(const Cell& cell, Bulk bulk) {
    return std::ranges::any_of(VALUES<CellModifierTypes>, [&](CellModifierTypes type) {
        const ObstacleRules& rules = rulesOf(type);
        return rules.bulk == bulk && rules.reach & ON_CELL && !rules.isPermanent && isContainModifier(cell, type);
    });
}

}

// The checks go from the top layer down and the first match wins. A gem with a modifier over a
// full obstacle gives ENTITY_MODIFIER; once that modifier is gone, the next strike gives
// MIDDLE_LAYER_MODIFIER.
std::optional<HammerDamageType> hammerHit(const Cell& cell) {
    const Entity* piece = isBlockedForAction(cell.entity) ? nullptr : cell.entity;
    if (piece && isHaveAnyModifier(*piece)) return HammerDamageType::ENTITY_MODIFIER;
    if (hasToStrike(cell, Bulk::FULL)) return HammerDamageType::MIDDLE_LAYER_MODIFIER;
    // This asks for the cell's real entity, not for piece: a blocked piece cannot be struck, but
    // it still covers the floor.
    if (!cell.entity && hasToStrike(cell, Bulk::FLOOR)) return HammerDamageType::LOWER_LAYER_MODIFIER;
    if (!piece) return std::nullopt;
    switch (piece->entityType()) {
    case EntityTypes::GEM: return HammerDamageType::GEM;
    case EntityTypes::COOKIE: return HammerDamageType::COOKIE;
    case EntityTypes::BONUS:
        if (piece->isBonusActive() || piece->behaveComponent.isBonusActivated) return std::nullopt; // it goes off anyway
        return HammerDamageType::BONUS;
    case EntityTypes::ADDITIONAL_MOVES: return HammerDamageType::ADDITIONAL_MOVES;
    default: return std::nullopt;
    }
}

// A wall may belong to either of two adjoining cells. For UP, the cell above loses its DOWN wall;
// at the board's edge there is no neighbour and the side is skipped.
void removeWallsAround(Cell& cell, std::span<const Directions> sides) {
    cell.removeCellWall(ALL_WALLS);
    for (const Directions side : sides)
        if (Cell* neighbour = cell.model->getCell(cell.positionInModel + step(side))) neighbour->removeCellWall({opposite(side)});
}

void UseHammerCommand::execute(Cell& target, Done done) {
    InGameBoosterCommandReturnValue result{.boosterType = InGameBoosterTypes::HAMMER};
    // A cell locked for falling is left untouched, walls included.
    if (getBlockStatus(target, BlockPurpose::FALLING)) return done(result);

    removeWallsAround(target, std::array{Directions::DOWN, Directions::UP, Directions::LEFT, Directions::RIGHT});
    if (const auto hit = hammerHit(target)) {
        // Set just for a hit on the cell's contents; walls taken down alone do not count.
        result.isSucess = true;
        target.tryToDamageByHammer(*hit);
        if (hit == HammerDamageType::BONUS) {
            target.entity->behaveComponent.isImmuneForDamage = false; // the player means this one, new or not
            attempt.flow.activateBonusByInGameBooster(target);
        }
        if (target.view) viewOf(target)->setDestroyEffectGem();
        ObstaclesHelper::tryToRemoveHiddenStatue(attempt.board);
    }
    done(result);
}
