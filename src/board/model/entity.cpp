#include "board/model/entity.h"

#include "engine/services.h"

#include <algorithm>
#include <array>

namespace {

constexpr double TIME_TOLERANCE = 0.0001; // seconds

struct Pair {
    BonusTypes first, second;
    DoubleBonusTypes effect;
};
constexpr std::array DOUBLE_TYPES{
    Pair{BonusTypes::BOMB, BonusTypes::BOMB, DoubleBonusTypes::BOMB_BOMB},
    Pair{BonusTypes::ROCKET_H, BonusTypes::BOMB, DoubleBonusTypes::ROCKET_BOMB},
    Pair{BonusTypes::ROCKET_V, BonusTypes::BOMB, DoubleBonusTypes::ROCKET_BOMB},
    Pair{BonusTypes::ROCKET_H, BonusTypes::ROCKET_H, DoubleBonusTypes::ROCKET_ROCKET},
    Pair{BonusTypes::ROCKET_V, BonusTypes::ROCKET_V, DoubleBonusTypes::ROCKET_ROCKET},
    Pair{BonusTypes::ROCKET_H, BonusTypes::ROCKET_V, DoubleBonusTypes::ROCKET_ROCKET},
    Pair{BonusTypes::GLIDER, BonusTypes::GLIDER, DoubleBonusTypes::JET_JET},
    Pair{BonusTypes::GLIDER, BonusTypes::BOMB, DoubleBonusTypes::JET_BOMB},
    Pair{BonusTypes::GLIDER, BonusTypes::ROCKET_H, DoubleBonusTypes::JET_ROCKET_H},
    Pair{BonusTypes::GLIDER, BonusTypes::ROCKET_V, DoubleBonusTypes::JET_ROCKET_V},
    Pair{BonusTypes::RAINBOW, BonusTypes::RAINBOW, DoubleBonusTypes::RAINBOW_RAINBOW},
    Pair{BonusTypes::RAINBOW, BonusTypes::BOMB, DoubleBonusTypes::RAINBOW_BOMB},
    Pair{BonusTypes::RAINBOW, BonusTypes::GLIDER, DoubleBonusTypes::RAINBOW_JET},
    Pair{BonusTypes::RAINBOW, BonusTypes::ROCKET_H, DoubleBonusTypes::RAINBOW_ROCKET},
    Pair{BonusTypes::RAINBOW, BonusTypes::ROCKET_V, DoubleBonusTypes::RAINBOW_ROCKET},
};

bool has(const Entity& entity, EntityModifierTypes type) { return entity.modifiers.find(type); }

}

void ForAWhile::begin(float seconds) {
    const double end = engine().clock.time + seconds;
    until = *this ? std::min(until, end) : end;
}

bool ForAWhile::isOver() const { return engine().clock.time + TIME_TOLERANCE >= until; }

Entity::Entity() = default;
Entity::~Entity() = default;

void Entity::setHp(int value) {
    if (viewComponent) viewComponent->changeAnimatorState(value);
    hitPoints = value;
}

bool Entity::isBonusActive() const {
    if (isBonus(*this)) return bonusActive;
    if (bonusActive) {
        engine().log.error("CANNOT BE ACTIVE SINCE NO BONUS");
        bonusActive = false;
    }
    return false;
}

void Entity::setBonusActive(bool active) {
    if (active && !isBonus(*this)) {
        engine().log.error("CANNOT ACTIVATE BONUS, SINCE NO BONUS INSIDE");
        active = false;
    }
    bonusActive = active;
}

void Entity::setDoubleBonusType(BonusTypes first, BonusTypes second) {
    doubleBonusType = getDoubleBonusTypeByBonusTypes(first, second);
    if (viewComponent) viewComponent->resetScale();
}

DoubleBonusTypes Entity::getDoubleBonusTypeByBonusTypes(BonusTypes first, BonusTypes second) {
    for (const Pair& pair : DOUBLE_TYPES)
        if ((pair.first == first && pair.second == second) || (pair.first == second && pair.second == first)) return pair.effect;
    return DoubleBonusTypes::NONE;
}

void Entity::changeAnimatorState(EntityAnimationTypes state) {
    if (viewComponent) viewComponent->changeAnimatorState(state);
}

void Entity::resetAllAnimationStates() {
    if (viewComponent) viewComponent->resetAllAnimationStates();
}

void Entity::entityWillAppear() {
    if (viewComponent) viewComponent->entityWillAppear();
}

bool isGem(const Entity& entity) { return entity.is(EntityTypes::GEM); }
bool isBonus(const Entity& entity) { return entity.is(EntityTypes::BONUS) && entity.subtype != 0; }
bool isCurrentBonus(const Entity& entity, BonusTypes type) { return isBonus(entity) && entity.bonusType() == type; }
bool isRocket(const Entity& entity) {
    return isCurrentBonus(entity, BonusTypes::ROCKET_V) || isCurrentBonus(entity, BonusTypes::ROCKET_H);
}
bool isIngredient(const Entity& entity) { return entity.is(EntityTypes::INGREDIENT); }
bool isCurrentIngredient(const Entity& entity, IngredientTypes type) {
    return isIngredient(entity) && entity.ingridientType() == type;
}
bool isTulip(const Entity& entity) { return entity.is(EntityTypes::TULIP); }
bool isCookie(const Entity& entity) { return entity.is(EntityTypes::COOKIE); }
bool isAdditionalMovesBonus(const Entity& entity) { return entity.is(EntityTypes::ADDITIONAL_MOVES); }
bool isCurrentColor(const Entity& entity, GemColors color) { return isGem(entity) && entity.gemColor() == color; }

bool isHaveAnyModifier(const Entity& entity) { return !entity.modifiers.isEmpty(); }
int getModifierHitPoints(const Entity& entity, EntityModifierTypes type) { return entity.modifiers.hitPoints(type); }
bool isBlockByModifiers(const Entity& entity) {
    return has(entity, EntityModifierTypes::CHAIN) || has(entity, EntityModifierTypes::ICE) ||
           has(entity, EntityModifierTypes::WINDOW);
}
bool isCanFall(const Entity& entity) { // ice falls along
    return !has(entity, EntityModifierTypes::CHAIN) && !has(entity, EntityModifierTypes::WINDOW);
}
bool isCanShuffle(const Entity& entity) { return isGem(entity) && !isHaveAnyModifier(entity); }
bool hasHP(const Entity& entity) { return isCookie(entity); }
bool canBeSwiched(const Entity& entity) {
    if (isHaveAnyModifier(entity)) return false;
    return isGem(entity) || isIngredient(entity) || isCookie(entity) || isAdditionalMovesBonus(entity) || isBonus(entity);
}
bool isImmuneToDamage(const Entity& entity) { return isIngredient(entity) || entity.is(EntityTypes::KEY); }
bool canBeMached(const Entity& entity) { return !has(entity, EntityModifierTypes::WINDOW); }
bool isNotSwitchable(const Entity& entity) { return entity.is(EntityTypes::KEY); }
bool isModifiersCanTakeDamage(const Entity& entity, bool asNeighborDestroy) {
    const Modifier* top = entity.modifiers.getHigestModifier();
    return top && (!asNeighborDestroy || top->entityModifierType() == EntityModifierTypes::WINDOW);
}
bool isDestroyed(const Entity* entity) { return entity && entity->behaveComponent.isDestroyed; }
bool isBlockedForAction(const Entity* entity) {
    return !entity || entity->behaveComponent.isFalling() || entity->behaveComponent.isDestroyed;
}
bool isBlockedForBonusAction(const Entity* entity) { return !entity || entity->behaveComponent.isDestroyed; }

void setAsImmuneForDamageForAWhile(Entity& entity, float seconds) { entity.behaveComponent.isImmuneForDamage.begin(seconds); }
