#include "board/refill/predictors.h"

#include "board/model/level_model.h"
#include "board/model/obstacle_rules.h"

#include <algorithm>

namespace {

void mark(Cell& cell) {
    cell.isUseByAlgorithm = true;
    cell.model->needSendPrediction = true;
}

bool willBeDestroyed(const Entity& entity) {
    if (isIngredient(entity) || entity.behaveComponent.isImmuneForDamage) return false;
    const auto& modifiers = entity.modifiers.all();
    if (modifiers.empty()) return entity.hp() <= 1;
    if (modifiers.size() > 1) return false;
    const bool isBehindWindow = modifiers[0].entityModifierType() == EntityModifierTypes::WINDOW;
    return isTulip(entity) ? isBehindWindow && modifiers[0].hp == 1 : !isBehindWindow && modifiers[0].hp <= 1;
}

bool hasOneWeakObstacle(const Cell& cell) {
    const Modifier* obstacle = nullptr;
    for (const Modifier& modifier : cell.modifiers.all()) {
        if (modifier.modifierLayer != ModifierLayers::MIDDLE) continue;
        if (obstacle) return false;
        obstacle = &modifier;
    }
    if (!obstacle || obstacle->hp > 1) return false;
    const ObstacleRules& rules = rulesOf(obstacle->cellModifierType());
    return (rules.reach & ON_CELL) != 0 && !rules.isPermanent;
}

} // namespace

void GFF_BasePredictor::predict(std::span<Cell* const> cells) {
    for (Cell* cell : cells)
        if (isDestroyed(cell->entity) && !isIngredient(*cell->entity)) mark(*cell);
}

void GFF_BasePredictor::sendPrediction(LevelModel& model) {
    if (!model.needSendPrediction) return;
    model.weHaveDestroyedGems();
    model.needSendPrediction = false;
}

void GFF_SimplePredictor::predict(Cell& cell) {
    const bool isMarked = cell.entity ? cell.isCanDamageEntity() && willBeDestroyed(*cell.entity)
                                      : cell.isCanDamageCell(false, false) && hasOneWeakObstacle(cell);
    if (isMarked) mark(cell);
}

void GFF_SimplePredictor::predict(std::span<Cell* const> cells) {
    for (Cell* cell : cells) predict(*cell);
}
