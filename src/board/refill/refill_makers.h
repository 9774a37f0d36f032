// What a level brings in with its new pieces: cookies and ice. Both work on a planned refill, in the order of its pieces.
#pragma once

#include "board/component.h"
#include "board/refill/fall_game_field.h"

// A cookie at each interval. Pieces that only fall count too, and each refill counts anew.
class CookieCreatorComponent : public BaseComponent {
public:
    using BaseComponent::BaseComponent;
    void recalculateEntities(FallGameFieldVO& fall);
};

// Single and double ice, each at its own interval. New pieces count, all through the attempt.
class IceGeneratorComponent : public BaseComponent {
public:
    using BaseComponent::BaseComponent;
    void recalculateEntities(FallGameFieldVO& fall);

private:
    int iceGenerationCounter = 0;
};
