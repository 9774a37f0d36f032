#pragma once

#include "engine/drawing.h"

class ComboMessage : public Component { // praise for many matches in one turn
public:
    static void describe(Description<ComboMessage>& d);
    Ref<Sprite> imageToShow;
    void show(int matchesInARow, float gameFieldCenter);
    void stopShowCombo();
    static int getCorrespondingComboGroup(int matchesInARow); // 1 to 5; 0: not worth a word
};
