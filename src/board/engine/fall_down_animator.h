// Lets the pieces be seen falling while the board already has them where they will land.
#pragma once

#include "board/component.h"
#include "board/engine/fall_game_field.h"

class FallDownAnimatorComponent : public BaseComponent {
public:
    void animateFalling(const FallGameFieldVO& fall); // of one step

private:
    static void fallToCell(const FallGameFieldVO::EntityPositionData& record, Vec3 cell);
    static void fallThroughPortal(const FallGameFieldVO::EntityPositionData& record, Vec3 inPortal, Vec3 outPortal);
    static void land(Object& piece, Vec3 cell);
};
