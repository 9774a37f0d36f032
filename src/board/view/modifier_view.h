// How a modifier is seen: it follows the modifier's hit points, and breaks when that has left the board.
#pragma once

#include "board/model/modifier.h"

class Object;

constexpr float BASE_MODIFIER_DESTROY_TIME = 2; // seconds that a broken modifier stays to play its clip

void placeModifierView(Modifier& modifier, Object* parent); // at the parent's centre, in the modifier's order
void updateModifierAnimatorState(const Modifier& modifier, bool isNeedShowDestroyState);
void updateAllModifiersAnimatorStates(const ModifiersPool& modifiers); // an animator forgets them while it is put away
void leaveModifierViewOnCell(const Modifier& modifier);                // the freed piece falls away without it
void changeModifiersViewForPortal(const ModifiersPool& modifiers, bool isPortalIn);
