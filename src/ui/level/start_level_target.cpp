#include "ui/level/start_level_target.h"

#include "board/model/level_file.h"
#include "board/obstacles/obstacle_rules.h"
#include "core/application_constants.h"
#include "engine/templates.h"

#include <algorithm>

namespace {

constexpr auto ROW = "Prefabs/UI/StartLevelTarget";

int countIn(const LevelCell& cell, const Target& target) {
    if (target.isTulip()) return cell.entity && cell.entity->entityType() == EntityTypes::TULIP;
    const auto carries = [](const std::vector<Modifier>& modifiers, auto type) {
        return std::ranges::find(modifiers, static_cast<int>(type),
                                 [](const Modifier& one) { return static_cast<int>(one.type); });
    };
    if (const EntityModifierTypes cover = target.getEntityModifierType(); cover != EntityModifierTypes::NONE)
        return cell.entity && carries(cell.entity->modifiers, cover) != cell.entity->modifiers.end();
    const CellModifierTypes obstacle = target.getCellModifierType();
    if (obstacle == CellModifierTypes::NONE) return 0;
    const auto found = carries(cell.modifiers, obstacle);
    if (found == cell.modifiers.end()) return 0;
    return countForGoal(obstacle, found->hp);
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

std::vector<Target> readTargets(const LevelVO& level) {
    LevelTargets targets;
    std::vector<Target> shown;
    for (int index = 0; const RawTarget& raw : level.levelTargets.value_or(std::vector<RawTarget>{})) {
        targets.createTargetByType(raw.type, raw.subtype);
        targets.setTargetDataByType(index, raw.limit, raw.posibleLevelCount);
        Target& target = targets.levelTargets.at(index++);
        if (!target.isCollectable() && level.gameField) {
            int count = 0;
            for (const LevelCell& cell : *level.gameField) count += countIn(cell, target);
            target.limitCount = target.countOnStart = count;
        }
        shown.push_back(target);
    }
    return shown;
}

void clearTargetRows(Object& container) {
    const std::vector<Object*> old = container.children();
    for (Object* row : old) row->destroyNow();
}

void addTargetRow(Object& container, std::string_view rowTemplate, const Target& target, int count, bool isCompleted) {
    if (Object* row = instantiate(rowTemplate, &container))
        row->get<StartLevelTarget>()->initialize(std::string(verbFor(target)), std::to_string(count), target.getView(),
                                                 isCompleted);
}

void showTargetRows(Object& container, const LevelVO& level) {
    clearTargetRows(container);
    for (const Target& target : readTargets(level)) addTargetRow(container, ROW, target, target.countOnStart, false);
}
