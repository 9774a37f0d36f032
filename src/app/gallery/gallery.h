/*
 * Declares a component that builds a board and animates it by coroutines, which share the pieces
 * noted at creation.
 */
#pragma once

#include "engine/engine.h"

class Gallery : public Component { // the moving part of the scene "Gallery"
public:
    static void describe(Description<Gallery>& d);
    void openPopup();
protected:
    void created() override;
    void enabled() override;
private:
    Object& piece(const char* picture, int column, int row);
    void frameBoard();
    Routine swapping();
    Routine bursting();
    Routine flying();
    Routine showingPopup();
    static void closePopup();
    // Set before the coroutines start; left and right change over after each swap.
    Ref<Object> left, right, rainbow, target, star;
};
