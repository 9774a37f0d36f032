#include "ui/popups/start_level_target.h"

#include "board/model/level_file.h"
#include "board/model/obstacle_rules.h"
#include "core/application_constants.h"
#include "engine/templates.h"

#include <algorithm>

namespace {

constexpr auto ROW = "Prefabs/UI/StartLevelTarget";

template <class Type> const Modifier* find(const std::vector<Modifier>& modifiers, Type type) {
    const auto found = std::ranges::find(modifiers, static_cast<int>(type), &Modifier::type);
    return found != modifiers.end() ? &*found : nullptr;
}

int countIn(const LevelCell& cell, const Target& target) {
    if (target.isTulip()) return cell.entity && cell.entity->entityType() == EntityTypes::TULIP;
    if (const EntityModifierTypes cover = target.getEntityModifierType(); cover != EntityModifierTypes::NONE)
        return cell.entity && find(cell.entity->modifiers, cover);
    const Modifier* obstacle = find(cell.modifiers, target.getCellModifierType());
    return obstacle ? countForGoal(obstacle->cellModifierType(), obstacle->hp) : 0;
}

// Obstacles count as many as stand on its board.
LevelTargets readTargets(const LevelVO& level) {
    LevelTargets targets;
    for (int index = 0; const RawTarget& raw : level.levelTargets.value_or(std::vector<RawTarget>{})) {
        targets.createTargetByType(raw.type, raw.subtype);
        targets.setTargetDataByType(index, raw.limit, raw.posibleLevelCount);
        Target& target = targets.levelTargets.at(index++);
        if (target.isCollectable() || !level.gameField) continue;
        target.countOnStart = 0;
        for (const LevelCell& cell : *level.gameField) target.countOnStart += countIn(cell, target);
    }
    return targets;
}

}

void StartLevelTarget::describe(Description<StartLevelTarget>& d) {
    d.fields<&StartLevelTarget::targetImage, &StartLevelTarget::checkMark, &StartLevelTarget::targetName,
             &StartLevelTarget::targetCount>();
}

void StartLevelTarget::initialize(std::string name, std::string count, const Picture* view, bool isCompleted) {
    if (targetName) targetName->text = std::move(name);
    targetImage->picture = view;
    checkMark->object().setActive(isCompleted);
    targetCount->object().setActive(!isCompleted);
    targetCount->text = std::move(count);
}

std::string_view verbFor(const Target& target) {
    return target.isCollectable() || target.isHiddenStatueTarget() ? ApplicationConstants::COLLECT_STRING
                                                                   : ApplicationConstants::REMOVE_STRING;
}

void removeRows(Object& container) {
    const std::vector<Object*> old = container.children();
    for (Object* row : old) row->destroyNow();
}

void addTargetRow(Object& container, std::string_view rowTemplate, const Target& target, int count, bool isCompleted) {
    if (Object* row = instantiate(rowTemplate, &container))
        row->get<StartLevelTarget>()->initialize(std::string(verbFor(target)), std::to_string(count), target.getView(),
                                                 isCompleted);
}

void showTargetRows(Object& container, const LevelVO& level) {
    removeRows(container);
    const LevelTargets targets = readTargets(level);
    for (const auto& [index, target] : targets.levelTargets) addTargetRow(container, ROW, target, target.countOnStart, false);
}
