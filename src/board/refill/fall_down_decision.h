// Gives the new pieces of a fall their kinds.
#pragma once

#include "board/component.h"
#include "board/refill/fall_game_field.h"

class GFF_DecisionMaker;

class FallDownDecisionComponent : public BaseComponent {
public:
    using BaseComponent::BaseComponent;
    // In play: what the refill has planned for the column, in its order.
    void recalculateEntitiesWithHelpOfMoveData(FallGameFieldVO& fall, GFF_DecisionMaker& decisionMaker);
    // In a trial fall: what has no colour yet gets one that matches nothing where it comes to rest.
    void recalculateEntities(FallGameFieldVO& fall);
};
