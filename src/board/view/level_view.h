// The board of one attempt as a tree of objects: "LevelView", below it a "Cell_x_y" for each cell, below that its piece.
// It stands between the screen's side panels.
#pragma once

#include "board/model/level_model.h"
#include "engine/object.h"

class LevelView : public Tracked {
public:
    explicit LevelView(LevelModel& levelModel); // hidden until changeGameRootState
    ~LevelView() override;

    Event<void(Cell& cell, GridPosition direction)> cellWasTouched; // 0,0: a tap
    Event<void(const Cell& cell)> cellWasPressed;
    Event<bool(const Cell& cell)> canBeMoved; // by the player, now
    Event<void(InGameBoosterTypes type, Cell& cell)> sendForInGameBoosterUseCommand;

    Object& getView() const { return *root; }
    void changeGameRootState(bool isActive);
    void showAllEntities();
    void placeIngredientArrow(GridPosition cell); // below it
    float getGameFieldXCenter() const;

private:
    void createFieldCell(Cell& cell);
    void shadeHoles();
    void setupLevelViewSizeAndPosiiton();
    void fitNewWindow();
    Vec3 placeOf(GridPosition position) const; // in the root

    LevelModel& model;
    Ref<Object> root; // gone before us when the scene ends
};
