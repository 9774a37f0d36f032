// Which pieces fall, slide, pass portals or enter the board, one cell a step. Works on the model alone: views follow later.
#pragma once

#include "board/component.h"
#include "board/engine/fall_game_field.h"

class BaseFallDownCalculatorComponent : public BaseComponent {
public:
    void initialize(ILevelController* levelController) override; // finds the entry cells; they hold for the attempt
    FallGameFieldVO executeFallCalculation();

protected:
    enum class Extent { ONE_STEP, WHOLE_FALL };
    explicit BaseFallDownCalculatorComponent(Extent extent) : extent(extent) {}

private:
    enum class Portal : std::uint8_t { NONE, IN, OUT };
    struct Place { // what holds still during one calculation, read once
        Cell* cell = nullptr;
        Walls walls;
        Portal portal = Portal::NONE;
        bool isEntry = false, isAboveFirstEntry = false;
        bool isBlockedByModifier = false;
        bool isLockedForFalling = false, isBlockedForActions = false;
        bool isIngredientCatcher = false;
        int inPortal = 0; // of an exit: the place of its entrance
    };

    int placeAt(int column, int row) const { return (column + 1) * (rows + 2) + row + 1; }
    void readBoard();
    bool runStep();

    bool moveEntities();
    bool canBeTried(const Place& place) const;
    bool moveEntity(int from);
    bool canFallDown(int from);
    bool canSlide(int from, Directions side);
    bool isSlideOpenByWalls(int from, Directions side) const;
    bool isSupplyCut(int from, int target) const;
    bool isOutPortalOpen(const Place& exit) const;
    bool isInPortalFed(int inPortal) const;
    bool movePortalEntities();
    bool enterNewEntities();

    bool isEmpty(const Place& place) const;
    bool isObstacle(const Place& place) const;
    bool canFallFrom(int place) const;
    bool hasWallBelow(int place) const;
    bool takeFirstFall(Entity& entity);
    void record(Entity& entity, int from, int to, bool isPortal);
    void put(Entity& entity, int to);

    const Extent extent;
    int columns = 0, rows = 0;
    std::vector<GridPosition> entryCells; // column by column, from the top
    std::vector<int> firstEntryRows;      // by column; -1 where nothing enters
    std::vector<Place> places;            // the board with a border of missing cells around it
    FallGameFieldVO fall;
    std::vector<int> recordOf; // by place: the piece there, as an index into the record; -1 when it hasn't moved
};

// One step on the live board, as the player sees it.
class PFallDownCalculatorComponent final : public BaseFallDownCalculatorComponent {
public:
    PFallDownCalculatorComponent() : BaseFallDownCalculatorComponent(Extent::ONE_STEP) {}
};

// Steps until nothing moves any more, as if no cell were locked. Its caller puts the board back as it was.
class FullFallDownCalculatorComponent final : public BaseFallDownCalculatorComponent {
public:
    FullFallDownCalculatorComponent() : BaseFallDownCalculatorComponent(Extent::WHOLE_FALL) {}
};
