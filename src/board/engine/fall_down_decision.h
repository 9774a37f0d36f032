// Gives the new pieces of a fall their kinds.
#pragma once

#include "board/component.h"
#include "board/engine/fall_game_field.h"

class FallDownDecisionComponent : public BaseComponent {
public:
    // In play: what the refill has planned for the column, in its order.
    void recalculateEntitiesWithHelpOfMoveData(FallGameFieldVO& fall, ILevelController& levelController);
    // In a trial fall: colours that match nothing where the gems come to rest.
    void recalculateEntities(FallGameFieldVO& fall);

private:
    GemColors anyColor() const;
};
