/*
 * Takes a hit point off a chest for a key's hit and ignores hits of other types.
 */
#include "board/obstacles/obstacle_rules.h"
#include "board/view/game_field_effect.h"

void hitChest(Cell& cell, Modifier&, const CellHit& hit) {
    constexpr float KEY_LIFETIME = .5f; // seconds
    if (hit.type != EntityExplosionTypes::KEY_CHEST) return;
    playGameFieldEffect(cell, "key_turns", KEY_LIFETIME);
    cell.changeCellModifierHitPoints();
}
