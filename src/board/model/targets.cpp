/*
 * Translates the goals of a level into the board's own enumerations and counts progress towards
 * them. Counting, pictures and lookups all rest on the same few conversions from a goal to a
 * colour, special piece, ingredient or obstacle. A damage record is matched against the unfinished
 * targets, those it fits go up by one, tracking is told, and their keys go back to the caller.
 * Targets must be created before their limits are set by index. Counts and limits can both still
 * move during play, and a target is complete when the two are equal.
 */
#include "board/model/targets.h"

#include "board/model/obstacle_rules.h"
#include "board/model/pictures.h"
#include "core/session.h"
#include "engine/names.h"
#include "engine/resources.h"
#include "engine/services.h"

#include <algorithm>
#include <numeric>

namespace {

const std::string CELLS = "View/Textures/GameField/Cells/";

// Until the tracking record of the level is sent, a later figure takes the place of an earlier one.
void changeTrackingInformation(int index, const Target& target) {
    // Without a running session nothing is reported, but the counts themselves still change.
    if (!GameSession::isRunning()) return;
    GameSession& session = *GameSession::Instance();
    const bool isSecond = index == 1;
    session.InvokeTrackingEvent(isSecond ? Tracking::TARGET_INCREASE_2 : Tracking::TARGET_INCREASE_1, target.currentCount);
    session.InvokeTrackingEvent(isSecond ? Tracking::TARGET_2_PERCENTAGE_CHANGED : Tracking::TARGET_1_PERCENTAGE_CHANGED,
                                target.percentage());
}

}

bool Target::isCollectable() const { return type == Types::COLLECT; }
bool Target::isRemovable() const { return type == Types::REMOVE; }
bool Target::isGemCollect() const { return getGemColor() != GemColors::NONE; }
GemColors Target::getGemColor() const {
    const bool isGem = collectGoal >= CollectTypes::RED_GEM && collectGoal <= CollectTypes::MULTICOLOR_GEM;
    // The cast needs the gem goals and the colours to share their numbers: RED_GEM and RED are
    // both 1, MULTICOLOR_GEM and MULTICOLOR both 7. Reordering one list alone would count the
    // wrong colour.
    return isCollectable() && isGem ? static_cast<GemColors>(collectGoal) : GemColors::NONE;
}
bool Target::isBonusCollect() const {
    // The range covers ROCKET, BONUS, JET, BOMB and RAINBOW. A special piece appended at the end
    // of the enumeration falls outside it and needs a test of its own.
    return isCollectable() && collectGoal >= CollectTypes::ROCKET && collectGoal <= CollectTypes::RAINBOW;
}
BonusTypes Target::getBonusType() const {
    if (!isCollectable()) return BonusTypes::NONE;
    switch (collectGoal) {
    // One direction stands for both here; isCounted accepts either rocket.
    case CollectTypes::ROCKET: return BonusTypes::ROCKET_V;
    case CollectTypes::JET: return BonusTypes::GLIDER;
    case CollectTypes::BOMB: return BonusTypes::BOMB;
    case CollectTypes::RAINBOW: return BonusTypes::RAINBOW;
    // BONUS ends here too: it means any special piece, so there is no single kind to return.
    default: return BonusTypes::NONE;
    }
}
// The type isn't tested, but a removal target made by createTargetByType keeps collectGoal at
// NONE, so the answer is still false.
bool Target::isRocketCollect() const { return collectGoal == CollectTypes::ROCKET; }
bool Target::isIngredient() const { return isCollectable() && getIngredientType() != IngredientTypes::NONE; }
IngredientTypes Target::getIngredientType() const {
    switch (collectGoal) {
    case CollectTypes::INGREDIENT_1: return IngredientTypes::INGREDIENT_1;
    case CollectTypes::INGREDIENT_2: return IngredientTypes::INGREDIENT_2;
    default: return IngredientTypes::NONE;
    }
}
bool Target::isCookie() const { return isCollectable() && collectGoal == CollectTypes::COOCKIE; }
bool Target::isCandle() const { return isCollectable() && collectGoal == CollectTypes::CANDLE; }
bool Target::isApple() const { return isCollectable() && collectGoal == CollectTypes::APPLE; }
bool Target::isTulip() const { return isRemovable() && removeGoal == RemoveTypes::TULIP; }
bool Target::isHiddenStatueTarget() const { return isRemovable() && removeGoal == RemoveTypes::HIDDEN_STATUE; }
bool Target::isCellModifier() const { return getCellModifierType() != CellModifierTypes::NONE; }
bool Target::isEntityModifier() const { return getEntityModifierType() != EntityModifierTypes::NONE; }
bool Target::isRemovalCounted() const {
    // A goal that is no cell obstacle looks up the rules of NONE here, so that entry has to exist.
    return isTulip() || isEntityModifier() || rulesOf(getCellModifierType()).counts != Counts::NEVER;
}

CellModifierTypes Target::getCellModifierType() const {
    if (!isRemovable()) return CellModifierTypes::NONE;
    const auto found = std::ranges::find(OBSTACLES, removeGoal, &ObstacleRules::goal);
    // The position in the table becomes the type, so OBSTACLES must keep the order of
    // CellModifierTypes: the rules of PARQUET belong at index 2. If two obstacles shared a goal,
    // the earlier one would be found.
    return found == OBSTACLES.end() ? CellModifierTypes::NONE : static_cast<CellModifierTypes>(found - OBSTACLES.begin());
}

EntityModifierTypes Target::getEntityModifierType() const {
    return isRemovable() && removeGoal == RemoveTypes::ICE ? EntityModifierTypes::ICE : EntityModifierTypes::NONE;
}

float Target::percentage() const {
    // Keeps the division away from a zero limit. Otherwise 3 of 12 gives 25.
    if (type == Types::NONE || limitCount < 1) return 0;
    return static_cast<float>(currentCount) * 100.0f / static_cast<float>(limitCount);
}

std::string Target::getTypeName() const {
    const std::string_view goal = isCollectable() ? nameOf(collectGoal) : nameOf(removeGoal);
    return std::string(nameOf(type)) + "->" + std::string(goal);
}

const Picture* Target::getView() const {
    const auto piece = [](EntityTypes kind, int subtype) { return pictureOfPiece(static_cast<int>(kind), subtype); };
    if (isCollectable()) {
        if (isGemCollect()) return piece(EntityTypes::GEM, static_cast<int>(getGemColor()));
        if (isIngredient()) return piece(EntityTypes::INGREDIENT, static_cast<int>(getIngredientType()));
        switch (collectGoal) {
        // Needs its own case, as getBonusType gives NONE for it; the other special pieces are
        // handled by the default below.
        case CollectTypes::BONUS: return resources::picture("View/Textures/GameField/Boosters/bonus_goal");
        case CollectTypes::COOCKIE: return piece(EntityTypes::COOKIE, 1);
        case CollectTypes::CANDLE: return resources::picture(CELLS + "Basket/candle_goal");
        case CollectTypes::APPLE: return resources::picture(CELLS + "Apple/apple_goal");
        default: return isBonusCollect() ? piece(EntityTypes::BONUS, static_cast<int>(getBonusType())) : nullptr;
        }
    }
    if (!isRemovable()) return nullptr;
    if (isTulip()) return piece(EntityTypes::TULIP, 1);
    // ICE is the only goal that maps to an entity modifier, so one fixed picture is enough.
    if (isEntityModifier()) return resources::picture("View/Textures/GameField/Entities/Modifiers/mod_11");
    const std::string_view obstacle = rulesOf(getCellModifierType()).goalPicture;
    // An obstacle without a goal picture gives null instead of a lookup of the bare folder path.
    return obstacle.empty() ? nullptr : resources::picture(CELLS + "Modifiers/" + std::string(obstacle));
}

void LevelTargets::createTargetByType(int type, int subtype) {
    Target target;
    target.type = static_cast<Target::Types>(type);
    if (target.isCollectable())
        target.collectGoal = static_cast<Target::CollectTypes>(subtype);
    else
        target.removeGoal = static_cast<Target::RemoveTypes>(subtype);
    // The size before insertion is the new key, which numbers the targets 0, 1, 2. This holds only
    // while no target is erased, since emplace doesn't insert under a key that is taken.
    levelTargets.emplace(static_cast<int>(levelTargets.size()), std::move(target));
}

void LevelTargets::setTargetDataByType(int targetIndex, int limitCount, int possibleLevelCount) {
    // Throws std::out_of_range when no target has been created under this index.
    Target& target = levelTargets.at(targetIndex);
    target.limitCount = target.countOnStart = limitCount;
    target.possibleLevelCount = possibleLevelCount;
}

bool LevelTargets::hasTarget(Target::CollectTypes type) const {
    return std::ranges::any_of(levelTargets,
                               [=](auto& entry) { return entry.second.isCollectable() && entry.second.collectGoal == type; });
}

bool LevelTargets::hasTarget(Target::RemoveTypes type) const {
    return std::ranges::any_of(levelTargets,
                               [=](auto& entry) { return entry.second.isRemovable() && entry.second.removeGoal == type; });
}

std::vector<int> LevelTargets::getTargetsIndexByTypes(std::span<const Target::CollectTypes> types) const {
    std::vector<int> found;
    // Only the goal is compared, not the target's type, so the list must not contain NONE: removal
    // targets carry that as their collectGoal.
    for (const auto& [key, target] : levelTargets)
        if (std::ranges::find(types, target.collectGoal) != types.end()) found.push_back(key);
    return found;
}

std::vector<int> LevelTargets::getTargetsIndexByTypes(std::span<const Target::RemoveTypes> types) const {
    std::vector<int> found;
    for (const auto& [key, target] : levelTargets)
        if (std::ranges::find(types, target.removeGoal) != types.end()) found.push_back(key);
    return found;
}

std::vector<GemColors> LevelTargets::getColorTargetsIndexes() const {
    // Holds colours, not keys, each once and in the order of the targets. Two red goals and a blue
    // one give RED, BLUE.
    std::vector<GemColors> found;
    for (const auto& [key, target] : levelTargets) {
        const GemColors color = target.getGemColor();
        if (color == GemColors::NONE || color == GemColors::MULTICOLOR) continue;
        if (std::ranges::find(found, color) == found.end()) found.push_back(color);
    }
    return found;
}

int LevelTargets::getTargetIndexByType(CellModifierTypes type) const {
    // Ask for a real obstacle: NONE would match the first target that isn't one, such as a gem
    // goal.
    for (const auto& [key, target] : levelTargets)
        if (target.getCellModifierType() == type) return key;
    return -1;
}

float LevelTargets::getTargetPercentage(int targetIndex) const {
    const auto found = levelTargets.find(targetIndex);
    if (found != levelTargets.end()) return found->second.percentage();
    engine().log.error("Can't find target with index : " + std::to_string(targetIndex));
    return 0;
}

int LevelTargets::getCountOfTargetsLeft() const {
    return std::accumulate(levelTargets.begin(), levelTargets.end(), 0,
                           [](int sum, auto& entry) { return sum + entry.second.currentCount; });
}

bool LevelTargets::isAllTargetsCompleted() const {
    // Also true when there are no targets, as all_of holds for an empty range.
    return std::ranges::all_of(levelTargets, [](auto& entry) { return entry.second.isCompleted(); });
}

// Does this hit advance this goal?
static bool isCounted(const Target& target, const CellDamageData& damage) {
    // A MULTICOLOR_GEM goal counts gems of that very colour value, not gems of every colour.
    if (damage.type == DamageType::GEM && target.isGemCollect()) return damage.gemColor == target.getGemColor();
    if (damage.type == DamageType::BONUS && target.isBonusCollect()) {
        if (target.collectGoal == Target::CollectTypes::BONUS) return true;
        if (target.isRocketCollect()) return damage.bonusType == BonusTypes::ROCKET_V || damage.bonusType == BonusTypes::ROCKET_H;
        return damage.bonusType == target.getBonusType();
    }
    // Stands before the switch because the record's entityModifier decides here, whatever the
    // damage type says.
    if (target.isEntityModifier() && damage.entityModifier == target.getEntityModifierType()) return true;
    switch (damage.type) {
    case DamageType::COOKIE: return target.isCookie();
    case DamageType::TULIP: return target.isTulip();
    case DamageType::APPLE: return target.isApple();
    case DamageType::CANDLE: return target.isCandle();
    // Without the first test, a record whose cellModifier is NONE would match any goal that is no
    // cell obstacle.
    case DamageType::CELL_MODIFIER: return target.isCellModifier() && damage.cellModifier == target.getCellModifierType();
    default: return false;
    }
}

template <class Counts> static std::vector<int> advance(std::map<int, Target>& targets, const Counts& counts) {
    std::vector<int> advanced;
    for (auto& [key, target] : targets) {
        // Skipping completed targets stops single steps at the limit: at 4 of 5 a hit makes it 5,
        // and the next hit changes nothing. Several targets may advance on the same hit.
        if (target.isCompleted() || !counts(target)) continue;
        ++target.currentCount;
        changeTrackingInformation(key, target);
        advanced.push_back(key);
    }
    return advanced;
}

std::vector<int> LevelTargets::tryCollectTarget(const CellDamageData& damage) {
    return advance(levelTargets, [&](const Target& target) { return isCounted(target, damage); });
}

std::vector<int> LevelTargets::collectIngredient(const Cell& cell) {
    return advance(levelTargets, [&](const Target& target) {
        // The type is read from the cell, so this must be called while the ingredient is still in
        // it.
        return target.isIngredient() && isContainIngredientOfType(&cell, target.getIngredientType());
    });
}

void LevelTargets::increaseTargetByType(CellModifierTypes type, int count) {
    for (auto& [key, target] : levelTargets) {
        // Adds the whole count at once and, unlike advance, doesn't look at whether the target is
        // already complete.
        if (target.getCellModifierType() == type) target.currentCount += count;
        changeTrackingInformation(key, target);
    }
}

void LevelTargets::increaseTargetLimitCountByType(CellModifierTypes type, int count) {
    for (auto& [key, target] : levelTargets) {
        changeTrackingInformation(key, target);
        // Only the limit grows; countOnStart keeps its figure. A target at 5 of 5 raised by 2 is
        // unfinished again and goes on counting.
        if (target.getCellModifierType() == type) target.limitCount += count;
    }
}
