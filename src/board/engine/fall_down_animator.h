// Lets the pieces be seen falling while the board already has them where they will land.
#pragma once

#include "board/component.h"
#include "board/refill/fall_game_field.h"

class FallDownAnimatorComponent : public BaseComponent {
public:
    using BaseComponent::BaseComponent;
    void animateFalling(const FallGameFieldVO& fall); // of one step

private:
    void fallToCell(const FallGameFieldVO::EntityPositionData& record, const Cell& target) const;
    int landingUnder(const Cell& target) const; // pieces right below it that land with it
    static void sink(Object& picture, float depth);
    static void fallThroughPortal(const FallGameFieldVO::EntityPositionData& record, Vec3 inPortal, Vec3 outPortal);
    static void land(Object& piece, Vec3 cell);
};
