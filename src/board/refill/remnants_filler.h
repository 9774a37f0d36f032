// Gives the cells that are still empty when a level starts gems that complete nothing.
#pragma once

#include "board/component.h"

class GFF_RemmantsFiller : public BaseComponent {
public:
    using BaseComponent::BaseComponent;
    void fillFieldRemmants();

private:
    int fillOnce(std::vector<GemColors>& colors); // returns at how many places every colour would have made a move
    void takeOff();

    struct Place {
        Cell* cell;
        Entity* entity; // a new one, or one that waits on the cell for its colour
        bool isNew;
    };
    std::vector<Place> places;
};
