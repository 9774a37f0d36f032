// What one hit does to a cell: it takes a cover of the piece or the piece itself, and then, once the piece is gone, what
// lies on the cell. Every part of it is reported to those who count. Boards that aren't seen aren't heard either.

#include "board/model/cell.h"
#include "board/model/common_use_methods.h"
#include "board/model/obstacle_rules.h"

using CommonUseMethods::isBomusExplosionType, CommonUseMethods::isSuperExplosion;

namespace {

constexpr auto OUT_OF_REACH = obstaclesThat<[](const ObstacleRules& it) { return it.reach == 0; }>();

}

bool Cell::isEntityOpenToDamage() const { return entity && !isBlockedForAction(entity); }

bool Cell::isOpenToDamage(bool asNeighbour, bool superExplosion) const {
    if (!isCanTakeDamage(*this, asNeighbour, superExplosion)) return false;
    // What lies under a piece is reached when that is gone or moves on, and always under an ingredient.
    return !entity || isIngredient(*entity) || isBlockedForAction(entity);
}

bool Cell::isCanDamageEntity() const { return !damaged && isEntityOpenToDamage(); }
bool Cell::isCanDamageCell(bool asNeighbour, bool superExplosion) const {
    return !damaged && isOpenToDamage(asNeighbour, superExplosion);
}

void Cell::tryToDamage(GemColors destroyColor, EntityExplosionTypes type, bool asNeighbour) {
    damageData = {};
    const CellHit hit{destroyColor, type, asNeighbour};
    if (isContainModifier(*this, CellModifierTypes::PIE)) hitModifiers(hit); // whatever stands on it or was hit there before
    if (damaged) return;

    if (isEntityOpenToDamage()) hitEntity(type, asNeighbour);
    damageData = {};
    if (isOpenToDamage(asNeighbour, isSuperExplosion(type))) hitModifiers(hit);

    if (!damaged) return;
    report();
    if (view) view->highlight();
}

void Cell::hitEntity(EntityExplosionTypes type, bool asNeighbour) {
    Entity& target = *entity;
    if (isHaveAnyModifier(target)) {
        if (!isModifiersCanTakeDamage(target, asNeighbour)) return;
        const bool isBroken = changeEntityModifierHitPoints();
        report();
        damageData.entityModifier = EntityModifierTypes::NONE; // counted
        if (isBroken && !isHaveAnyModifier(target) && (isTulip(target) || target.is(EntityTypes::NONE))) setEntityAsDestroyed();
        damaged = true;
        return;
    }

    bool isHit;
    if (isCookie(target) || isAdditionalMovesBonus(target))
        isHit = asNeighbour ? type != EntityExplosionTypes::NONE && !isSuperExplosion(type) : isBomusExplosionType(type);
    else
        isHit = (type == EntityExplosionTypes::KEY_CHEST && target.is(EntityTypes::KEY)) ||
                (!asNeighbour && !isImmuneToDamage(target));
    if (!isHit) return;
    changeEntityHitPoints();
    damaged = true;
    if (view && isGem(target) && isSuperExplosion(type)) view->showGemBlasted();
    entityWasDamaged(target);
}

void Cell::hitModifiers(const CellHit& hit) {
    for (Modifier& modifier : modifiers.all())
        if (const auto whenHit = rulesOf(modifier.cellModifierType()).whenHit) return whenHit(*this, modifier, hit);
    changeCellModifierHitPoints();
}

void Cell::changeCellModifierHitPoints() {
    const Modifier* highest = modifiers.getHigestModifier(OUT_OF_REACH);
    if (!highest) return;
    const CellModifierTypes type = highest->cellModifierType();
    const int hp = modifiers.damage(type);
    if (const auto whenWorn = rulesOf(type).whenWorn)
        whenWorn(*this, hp);
    else
        setModifierAsDamaged(type, hp);
}

void Cell::reportDamage(DamageType type, CellModifierTypes obstacle) {
    damageData.type = type;
    damageData.cellModifier = obstacle;
    report();
    damageData = {}; // counted
}

void Cell::setModifierAsDamaged(CellModifierTypes type, int hp) {
    const bool isBroken = hp == 0;
    if (isBroken && type == CellModifierTypes::PIE) pieWasDestroyed(*this);
    if (isBroken && type == CellModifierTypes::BOTTLE) bottleWasDestroyed(*this);
    if (view) view->showObstacleHit(type, isBroken);

    const Counts counts = rulesOf(type).counts;
    if (counts == Counts::EACH_HIT || (counts == Counts::WHEN_GONE && isBroken)) {
        damageData.type = DamageType::CELL_MODIFIER;
        damageData.cellModifier = type;
    }
    damaged = true;
    if (type == CellModifierTypes::WALLPAPER) wallpaperWasDamaged(*this);
}

bool Cell::changeEntityModifierHitPoints() {
    const EntityModifierTypes type = entity->modifiers.getHigestModifier()->entityModifierType();
    const int hp = entity->modifiers.damage(type);
    if (type != EntityModifierTypes::ICE || hp <= 0) { // double ice counts when its last layer goes
        damageData.type = DamageType::ENTITY_MODIFIER;
        damageData.entityModifier = type;
    }
    if (view) view->showCoverHit(type);
    return hp <= 0;
}

void Cell::changeEntityHitPoints() {
    if (hasHP(*entity)) {
        entity->setHp(entity->hp() - 1);
        if (view) view->changeCellsEntityHP();
        if (entity->hp() > 0) return;
    }
    setEntityAsDestroyed();
}

void Cell::setEntityAsDestroyed() {
    if (!entity) return;
    if (view) view->showDamageEntityEffect();

    switch (entity->entityType()) {
    case EntityTypes::GEM:
        damageData.type = DamageType::GEM;
        damageData.gemColor = entity->gemColor();
        break;
    case EntityTypes::BONUS:
        damageData.type = DamageType::BONUS;
        damageData.bonusType = entity->bonusType();
        break;
    case EntityTypes::INGREDIENT: damageData.type = DamageType::INGREDIENT; break;
    case EntityTypes::COOKIE: damageData.type = DamageType::COOKIE; break;
    case EntityTypes::TULIP: damageData.type = DamageType::TULIP; break;
    case EntityTypes::ADDITIONAL_MOVES: damageData.type = DamageType::ADDITIONAL_MOVES; break;
    case EntityTypes::NONE:
    case EntityTypes::KEY:
        damageData.type = DamageType::NONE;
        damageData.cellModifier = CellModifierTypes::NONE;
        break;
    }
    report();
    if (view) view->hearEntityDestroyed();
    entity->behaveComponent.isDestroyed = true;
}

// The hammer strikes what it was aimed at, however often the cell was hit before.
void Cell::tryToDamageByHammer(HammerDamageType type) {
    damageData = {};
    const auto hitPiece = [this] {
        Entity& target = *entity;
        changeEntityHitPoints();
        entityWasDamaged(target);
    };
    switch (type) {
    case HammerDamageType::COOKIE:
        hitPiece();
        if (isDestroyed(entity)) damageParquetOrTiles();
        break;
    case HammerDamageType::GEM:
        hitPiece();
        damageParquetOrTiles();
        break;
    case HammerDamageType::BONUS:
        if (entity && isCurrentBonus(*entity, BonusTypes::RAINBOW)) damageParquetOrTiles();
        break;
    case HammerDamageType::MIDDLE_LAYER_MODIFIER:
        changeCellModifierHitPoints();
        report();
        break;
    case HammerDamageType::LOWER_LAYER_MODIFIER: damageParquetOrTiles(); break;
    case HammerDamageType::ENTITY_MODIFIER: {
        const bool isBroken = changeEntityModifierHitPoints();
        report();
        damageData.entityModifier = EntityModifierTypes::NONE;
        if (isBroken && !isHaveAnyModifier(*entity) && isTulip(*entity)) setEntityAsDestroyed();
        break;
    }
    case HammerDamageType::ADDITIONAL_MOVES: hitPiece(); break;
    }
}

void Cell::damageParquetOrTiles() {
    for (const CellModifierTypes type : {CellModifierTypes::PARQUET, CellModifierTypes::TILES}) {
        if (!isContainModifier(*this, type)) continue;
        setModifierAsDamaged(type, modifiers.damage(type));
        report();
        return;
    }
}
