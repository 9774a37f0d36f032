// A piece: gem, special piece, ingredient, cookie, tulip, extra moves or key. Plain data; a view is attached when the
// piece really stands on a board that is seen.
#pragma once

#include "board/model/modifier.h"
#include "board/model/types.h"
#include "board/model/views.h"

// A state that ends by itself, in game time.
class ForAWhile {
public:
    ForAWhile(bool isOn = false) : until(isOn ? FOR_EVER : 0) {}
    void begin(float seconds); // of two the one that ends first ends both
    operator bool() const { return until > 0 && (until == FOR_EVER || !isOver()); }

private:
    static constexpr double FOR_EVER = 1e30;
    bool isOver() const;
    double until;
};

struct EntityBehaviourComponent {
    bool isDestroyed = false;                  // waits for removal at the end of the step
    bool isLogicFalling = false;               // has been given a cell that it has not reached
    ForAWhile isTweenFalling;                  // its fall is still being shown
    bool isCatchedByIngredientCatcher = false; // an ingredient that reached its exit
    bool isChangeFallState = false;            // has fallen before
    bool isBonusActivated = false;             // a special piece that has fired and whose effect runs
    ForAWhile isImmuneForDamage;               // made a moment ago: other special pieces don't set it off
    std::vector<GridPosition> portalsPassed;   // their entrances, since the board was last at rest

    bool isFalling() const { return isLogicFalling || isTweenFalling; }
};

struct PieceKind { // what the subtype means depends on the type
    constexpr PieceKind(GemColors color) : PieceKind(EntityTypes::GEM, static_cast<int>(color)) {}
    constexpr PieceKind(BonusTypes bonus) : PieceKind(EntityTypes::BONUS, static_cast<int>(bonus)) {}
    constexpr PieceKind(IngredientTypes ingredient) : PieceKind(EntityTypes::INGREDIENT, static_cast<int>(ingredient)) {}
    constexpr PieceKind(EntityTypes type, int subtype = 0) : type(type), subtype(subtype) {}
    EntityTypes type;
    int subtype;
};

class Entity : public Tracked {
public:
    Entity();
    ~Entity() override;

    int type = 0, subtype = 0; // as in PieceKind
    EntityTypes entityType() const { return static_cast<EntityTypes>(type); }
    GemColors gemColor() const { return is(EntityTypes::GEM) ? static_cast<GemColors>(subtype) : GemColors::NONE; }
    BonusTypes bonusType() const { return is(EntityTypes::BONUS) ? static_cast<BonusTypes>(subtype) : BonusTypes::NONE; }
    IngredientTypes ingridientType() const {
        return is(EntityTypes::INGREDIENT) ? static_cast<IngredientTypes>(subtype) : IngredientTypes::NONE;
    }
    bool is(EntityTypes t) const { return entityType() == t; }

    int hp() const { return hitPoints; } // cookies only
    void setHp(int value);

    // A triggered special piece counts its steps down and then fires.
    bool isBonusActive() const;
    void setBonusActive(bool active);
    int stepsToActivate = 0;
    DoubleBonusTypes doubleBonusType = DoubleBonusTypes::NONE;
    void setDoubleBonusType(BonusTypes first, BonusTypes second);
    static DoubleBonusTypes getDoubleBonusTypeByBonusTypes(BonusTypes first, BonusTypes second); // in either order

    EntityBehaviourComponent behaveComponent;
    ModifiersPool modifiers{ModifiersPool::Of::ENTITY};

    Ref<IEntityView> viewComponent;
    void changeAnimatorState(EntityAnimationTypes state); // kept until the piece is active; nothing without a view
    void resetAllAnimationStates();
    void entityWillAppear();

private:
    int hitPoints = 0;
    mutable bool bonusActive = false;
};

// What a piece is and may do.
bool isGem(const Entity& entity);
bool isBonus(const Entity& entity); // a special piece of a real kind
bool isCurrentBonus(const Entity& entity, BonusTypes type);
bool isRocket(const Entity& entity);
bool isIngredient(const Entity& entity);
bool isCurrentIngredient(const Entity& entity, IngredientTypes type);
bool isTulip(const Entity& entity);
bool isCookie(const Entity& entity);
bool isAdditionalMovesBonus(const Entity& entity);
bool isCurrentColor(const Entity& entity, GemColors color);
bool isHaveAnyModifier(const Entity& entity);
int getModifierHitPoints(const Entity& entity, EntityModifierTypes type); // -1 without one
bool isBlockByModifiers(const Entity& entity);
bool isCanFall(const Entity& entity);
bool isCanShuffle(const Entity& entity);
bool hasHP(const Entity& entity);
bool canBeSwiched(const Entity& entity);
bool isImmuneToDamage(const Entity& entity);
bool canBeMached(const Entity& entity);
bool isNotSwitchable(const Entity& entity);
bool isModifiersCanTakeDamage(const Entity& entity, bool asNeighborDestroy = false);
bool isDestroyed(const Entity* entity);
bool isBlockedForAction(const Entity* entity);      // none, falling or destroyed
bool isBlockedForBonusAction(const Entity* entity); // none or destroyed
void setAsImmuneForDamageForAWhile(Entity& entity, float seconds);
