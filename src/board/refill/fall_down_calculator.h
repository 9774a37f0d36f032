// Which pieces fall, slide, pass portals or enter the board, one cell a step. Works on the model alone: views follow later.
#pragma once

#include "board/component.h"
#include "board/refill/fall_game_field.h"

class BaseFallDownCalculatorComponent : public BaseComponent {
public:
    FallGameFieldVO executeFallCalculation();

protected:
    enum class Extent { ONE_STEP, WHOLE_FALL };
    BaseFallDownCalculatorComponent(LevelModel& model, Extent extent); // finds the entry cells; they hold for the attempt

private:
    enum class Portal : std::uint8_t { NONE, IN, OUT };
    struct Place { // a slot of the board with all that holds still during one calculation
        Cell* cell = nullptr;
        int inPortal = 0; // of an exit: the place of its entrance
        Portal portal = Portal::NONE;
        Walls walls;
        bool isEntry = false, isAboveEntries = false;
        bool isBlockedByModifier = false;
        bool isLocked = false; // against falling
        bool isIngredientCatcher = false;
    };

    // Places lie column by column, the next one is the one below, and missing ones surround the board.
    int placeAt(GridPosition position) const { return (position.x + 1) * (rows + 2) + position.y + 1; }
    int beside(int place, Directions side) const { return side == Directions::LEFT ? place - rows - 2 : place + rows + 2; }
    bool isOnBoard(int place) const { return place % (rows + 2) != 0; } // for walks upwards

    void readBoard();
    bool runStep(); // whether anything moved
    bool moveEntities();
    bool movePortalEntities();
    bool enterNewEntities();
    void enterNewEntity(int at);

    bool canBeTried(const Place& place) const;
    int findTarget(int from); // 0: it stays
    bool canFallDown(int from);
    bool canSlide(int from, Directions side);
    bool isSlideOpenByWalls(int from, Directions side) const;
    bool isSupplyCut(int target) const;
    bool isOutPortalOpen(const Place& exit) const;
    bool canFallFrom(int place) const;
    bool hasWallBelow(int place) const;
    static bool isEmpty(const Place& place);
    static bool isObstacle(const Place& place);
    static bool hasVerticalWall(const Place& place);

    void move(int from, int to, bool isPortal);
    void put(Entity& entity, const Place& place);
    bool takeFirstFall(Entity& entity) const;

    const Extent extent;
    int columns = 0, rows = 0;
    std::vector<GridPosition> entryCells; // column by column, from the top
    std::vector<int> firstEntryRows;      // by column; 0 where nothing enters
    std::vector<Place> places;
    std::vector<int> recordOf; // by place: the record of the piece there, -1 while it hasn't moved
    FallGameFieldVO fall;
};

// One step on the live board, as the player sees it.
class PFallDownCalculatorComponent final : public BaseFallDownCalculatorComponent {
public:
    explicit PFallDownCalculatorComponent(LevelModel& model) : BaseFallDownCalculatorComponent(model, Extent::ONE_STEP) {}
};

// Steps until nothing moves any more, as if no cell were locked. Its caller puts the board back as it was.
class FullFallDownCalculatorComponent final : public BaseFallDownCalculatorComponent {
public:
    explicit FullFallDownCalculatorComponent(LevelModel& model) : BaseFallDownCalculatorComponent(model, Extent::WHOLE_FALL) {}
};
