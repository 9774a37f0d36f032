// How a modifier is seen: it follows the modifier's hit points, and breaks when that has left the board.
#pragma once

#include "board/model/modifier.h"

class ModifierView final : public IModifierView {
public:
    void showHit(const Modifier& modifier) override;
    void stayBehind() override;
    void leave(bool isAtOnce) override;
};

void placeModifierView(Modifier& modifier, Object* parent); // at the parent's centre, in the modifier's order
void updateModifierAnimatorState(const Modifier& modifier, bool isNeedShowDestroyState);
void updateAllModifiersAnimatorStates(const ModifiersPool& modifiers); // an animator forgets them while it is put away
void changeModifiersViewForPortal(const ModifiersPool& modifiers, bool isPortalIn);
