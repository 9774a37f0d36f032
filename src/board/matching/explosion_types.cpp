/*
 * Turns a special piece, or two that are swapped together, into a kind of blast. One switch maps
 * pairs and another maps single pieces; the public method asks the one for pairs first and falls
 * back on the single piece when it answers NONE. Nothing is stored, so calls may come in any
 * order.
 */
#include "board/matching/explosion_types.h"

namespace {

EntityExplosionTypes getExplosionTypeByBonusType(BonusTypes bonusType) {
    switch (bonusType) {
    case BonusTypes::ROCKET_V: return EntityExplosionTypes::ROCKET_V;
    case BonusTypes::ROCKET_H: return EntityExplosionTypes::ROCKET_H;
    case BonusTypes::GLIDER: return EntityExplosionTypes::JET;
    case BonusTypes::BOMB: return EntityExplosionTypes::BOMB;
    case BonusTypes::RAINBOW: return EntityExplosionTypes::RAINBOW;
    // Types not listed above have no blast.
    default: return EntityExplosionTypes::NONE;
    }
}

EntityExplosionTypes getExplosionTypeByDoubleBonusType(DoubleBonusTypes doubleBonusType) {
    switch (doubleBonusType) {
    case DoubleBonusTypes::BOMB_BOMB: return EntityExplosionTypes::BOMB_BOMB;
    case DoubleBonusTypes::JET_JET: return EntityExplosionTypes::JET_JET;
    case DoubleBonusTypes::RAINBOW_RAINBOW: return EntityExplosionTypes::RAINBOW_RAINBOW;
    case DoubleBonusTypes::ROCKET_ROCKET: return EntityExplosionTypes::ROCKET_ROCKET;
    case DoubleBonusTypes::JET_BOMB: return EntityExplosionTypes::JET_BOMB;
    // Together with a glider a rocket loses its direction, whereas a lone rocket keeps it.
    case DoubleBonusTypes::JET_ROCKET_H:
    case DoubleBonusTypes::JET_ROCKET_V: return EntityExplosionTypes::JET_ROCKET;
    case DoubleBonusTypes::ROCKET_BOMB: return EntityExplosionTypes::ROCKET_BOMB;
    case DoubleBonusTypes::RAINBOW_BOMB: return EntityExplosionTypes::RAINBOW_BOMB;
    case DoubleBonusTypes::RAINBOW_ROCKET: return EntityExplosionTypes::RAINBOW_ROCKET;
    case DoubleBonusTypes::RAINBOW_JET: return EntityExplosionTypes::RAINBOW_JET;
    case DoubleBonusTypes::NONE: break;
    }
    return EntityExplosionTypes::NONE;
}

}

EntityExplosionTypes ExplosionTypeHelper::getExplosionType(BonusTypes bonusType, DoubleBonusTypes doubleBonusType) {
    const EntityExplosionTypes pair = getExplosionTypeByDoubleBonusType(doubleBonusType);
    // NONE stands for no pair here: ROCKET_H with NONE gives ROCKET_H, while ROCKET_H with
    // ROCKET_BOMB gives ROCKET_BOMB.
    return pair == EntityExplosionTypes::NONE ? getExplosionTypeByBonusType(bonusType) : pair;
}
