/*
 * Picks the sound for what happens on the board and hands it to SoundManager. The functions keep
 * no state, so counts and times come from the caller. Entity modifiers, special pieces and
 * explosions are mapped by switches here, while the sounds of cell modifiers come from rulesOf().
 * Selecting falls back to the gem's sound; a destruction, hit or explosion without a sound of its
 * own stays silent.
 */
#include "board/view/sound_helper.h"

#include "board/model/obstacle_rules.h"
#include "core/sound_manager.h"

#include <algorithm>

namespace {

using enum SoundKeys;

constexpr std::array MATCH_SOUNDS{ENTITY_MATCH1ST, ENTITY_MATCH2ND, ENTITY_MATCH3RD, ENTITY_MATCH4TH, ENTITY_MATCH5};

SoundKeys selectSound(EntityModifierTypes type) {
    switch (type) {
    case EntityModifierTypes::CHAIN: return CHAIN_SELECT;
    case EntityModifierTypes::ICE: return ICE_SELECT;
    case EntityModifierTypes::WINDOW: return JELLY_SELECT;
    default: return GEM_SELECT;
    }
}

SoundKeys selectSound(BonusTypes type) {
    switch (type) {
    case BonusTypes::ROCKET_V:
    case BonusTypes::ROCKET_H: return ROCKET_SELECT;
    case BonusTypes::GLIDER: return GLIDER_SELECT;
    case BonusTypes::BOMB: return BOMB_SELECT;
    case BonusTypes::RAINBOW: return RAINBOW_SELECT;
    default: return GEM_SELECT;
    }
}

}

void SoundHelper::playMachSound(int matchesInRow) {
    // From the fifth match on the last sound repeats: 7 is cut to 5 and gives index 4. A count of
    // 0 or less plays nothing.
    const int last = std::min(matchesInRow, static_cast<int>(MATCH_SOUNDS.size()));
    if (last > 0) SoundManager::play(MATCH_SOUNDS[last - 1]);
}

void SoundHelper::playPop(int number) {
    // Counts on the six pop keys following one another in TouchSoundKeys, and on a number that
    // isn't negative: 7 % 6 = 1 gives the second pop.
    constexpr int FIRST = static_cast<int>(TouchSoundKeys::BLAST_POP_1), POPS = 6;
    SoundManager::play(static_cast<TouchSoundKeys>(FIRST + number % POPS));
}

Routine SoundHelper::playArrival(float time) {
    constexpr float TIME_TO_CHIME = .38f;
    // The chime starts 0.38 s before the arrival: with a time of 1 it is heard after 0.62 s.
    co_await seconds(time - TIME_TO_CHIME);
    SoundManager::play(BONUS_CREATION);
}

void SoundHelper::playSelectSound(const Cell& cell) {
    // The outermost layer decides: the cell's modifier, then the piece's modifier, then the piece
    // itself. An empty cell has to be caught before cell.entity is used.
    if (const Modifier* top = cell.modifiers.getHigestModifier())
        return SoundManager::play(rulesOf(top->cellModifierType()).selectSound);
    if (!cell.entity) return SoundManager::play(GEM_SELECT);
    if (const Modifier* top = cell.entity->modifiers.getHigestModifier())
        return SoundManager::play(selectSound(top->entityModifierType()));
    SoundManager::play(selectSound(cell.entity->bonusType()));
}

void SoundHelper::playExplosionSound(EntityExplosionTypes type) {
    switch (type) {
    case EntityExplosionTypes::BOMB_BOMB: SoundManager::play(BOMB_ACTION); [[fallthrough]]; // both are heard
    case EntityExplosionTypes::BOMB: return SoundManager::play(BOMB_ACTION);
    case EntityExplosionTypes::JET:
    case EntityExplosionTypes::JET_JET:
    case EntityExplosionTypes::JET_ROCKET: return SoundManager::play(GLIDER_ACTION);
    case EntityExplosionTypes::ROCKET_V:
    case EntityExplosionTypes::ROCKET_H:
    case EntityExplosionTypes::ROCKET_ROCKET:
    case EntityExplosionTypes::ROCKET_BOMB: return SoundManager::play(ROCKET_ACTION);
    case EntityExplosionTypes::RAINBOW:
    case EntityExplosionTypes::RAINBOW_RAINBOW: return SoundManager::play(RAINBOW_ACTION);
    default: return;
    }
}

void SoundHelper::playDestroySound(CellModifierTypes type) {
    // Rules may name no sound, and then the obstacle goes silently.
    if (const auto sound = rulesOf(type).destroySound) SoundManager::play(*sound);
}

void SoundHelper::playDestroySound(EntityModifierTypes type) {
    switch (type) {
    case EntityModifierTypes::ICE: return SoundManager::play(ICE_DESTROY);
    case EntityModifierTypes::CHAIN: return SoundManager::play(CHAIN_DESTROY);
    case EntityModifierTypes::WINDOW: return SoundManager::play(JELLY_DESTROY);
    case EntityModifierTypes::NONE: return;
    }
}

void SoundHelper::playRemoveHPSound(CellModifierTypes type) {
    if (const auto sound = rulesOf(type).hitSound) SoundManager::play(*sound);
}

void SoundHelper::playDestroyEntitySound(EntityTypes type) {
    if (type == EntityTypes::COOKIE) SoundManager::play(COOKIE_DESTROY);
}
