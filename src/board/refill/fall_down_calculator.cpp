/*
 * Moves pieces in the model and records each one that moved, for one step or until the board is at
 * rest. A calculation first copies walls, locks, portals and blocks into a bordered array of
 * places, then runs its steps: falls and slides, portals, falls again if a portal was used, and
 * new pieces last. Entities are read live through the cells, so a move shows at once to the pieces
 * tried after it. The falling flag keeps a piece from moving twice in a step, and recordOf follows
 * it from place to place.
 */
#include "board/refill/fall_down_calculator.h"

#include "board/model/entity_pool.h"

#include <algorithm>

BaseFallDownCalculatorComponent::BaseFallDownCalculatorComponent(LevelModel& board, Extent extent)
    : BaseComponent(board), extent(extent) {
    columns = model->levelSize.x;
    rows = model->levelSize.y;

    // Fall doors are the only entries of a board that has them, else the top cell of every column is one.
    entryCells.clear();
    for (const Cell* cell : model->getAllCells())
        if (isContainModifier(*cell, CellModifierTypes::FALL_DOOR)) entryCells.push_back(cell->positionInModel);
    // Relies on getAllCells going column by column from the top: the first cell with a new x is
    // the top one of its column.
    if (entryCells.empty())
        for (const Cell* cell : model->getAllCells())
            if (entryCells.empty() || entryCells.back().x != cell->positionInModel.x) entryCells.push_back(cell->positionInModel);

    firstEntryRows.assign(columns, 0);
    // Walked backwards, the topmost entry of a column is written last and stays: doors in rows 2
    // and 5 leave 2.
    for (auto entry = entryCells.rbegin(); entry != entryCells.rend(); ++entry) firstEntryRows[entry->x] = entry->y;
}

FallGameFieldVO BaseFallDownCalculatorComponent::executeFallCalculation() {
    fall = {};
    readBoard();
    if (extent == Extent::ONE_STEP) {
        runStep();
        return std::move(fall);
    }

    model->reopenPortals();
    // put() has marked the moved pieces as falling. Left set, the flag would make canBeTried
    // refuse them in the next step, and they would stop after one cell.
    while (runStep())
        for (const Cell* cell : model->getAllCells())
            if (cell->entity) cell->entity->behaveComponent.isLogicFalling = false;
    return std::move(fall);
}

void BaseFallDownCalculatorComponent::readBoard() {
    // The border of places without cells spares the neighbour look-ups a range check. With 8 rows,
    // column 2 row 3 is place 3 * 10 + 4 = 34; below it lies 35, on its left 24 and on its right
    // 44.
    places.assign((columns + 2) * (rows + 2), {});
    recordOf.assign(places.size(), -1);
    for (Cell* cell : model->getAllCells()) {
        Place& place = places[placeAt(cell->positionInModel)];
        place.cell = cell;
        place.walls = cell->walls;
        place.isBlockedByModifier = isBlockByCellModifier(*cell);
        place.isLocked = extent == Extent::ONE_STEP && getBlockStatus(*cell, BlockPurpose::FALLING);
        place.isIngredientCatcher = isContainModifier(*cell, CellModifierTypes::INGREDIENT_CATCH);
        if (const auto& portal = cell->portalAdditionalData) {
            place.portal = portal->isInType ? Portal::IN : Portal::OUT;
            place.inPortal = placeAt(portal->supporterPosition);
        }
    }
    for (const GridPosition entry : entryCells) places[placeAt(entry)].isEntry = true;
    for (int column = 0; column < columns; ++column)
        for (int row = 0; row < firstEntryRows[column]; ++row) places[placeAt({column, row})].isAboveEntries = true;
}

bool BaseFallDownCalculatorComponent::runStep() {
    bool isMoving = moveEntities();
    if (movePortalEntities()) {
        // A used portal may have freed its entrance, so the pieces around it get a second chance
        // in the same step.
        moveEntities();
        isMoving = true;
    }
    // The call has to stand first: with isMoving in front, the || would skip the new pieces
    // whenever something had moved.
    return enterNewEntities() || isMoving;
}

// From the bottom up, so that a whole stack moves by one in the same step.
bool BaseFallDownCalculatorComponent::moveEntities() {
    bool isMoving = false;
    for (int row = rows - 1; row >= 0; --row)
        for (int column = 0; column < columns; ++column) {
            const int from = placeAt({column, row});
            if (!canBeTried(places[from])) continue;
            // Within a row the left column comes first, so of two pieces that could slide into the
            // same hole the left one gets it.
            if (const int to = findTarget(from)) {
                move(from, to, false);
                isMoving = true;
            }
        }
    return isMoving;
}

bool BaseFallDownCalculatorComponent::canBeTried(const Place& place) const {
    if (!place.cell || !place.cell->entity || place.isLocked || place.portal == Portal::IN || isObstacle(place)) return false;
    const Entity& entity = *place.cell->entity;
    const EntityBehaviourComponent& state = entity.behaveComponent;
    // A step moves on what is still shown falling; a whole fall has no pictures to wait for.
    const bool isFalling = extent == Extent::ONE_STEP ? state.isLogicFalling : state.isFalling();
    const bool isFiring = isBonus(entity) && (entity.isBonusActive() || state.isBonusActivated);
    const bool isCaught = place.isIngredientCatcher && state.isCatchedByIngredientCatcher;
    return !isFalling && !isCaught && !isFiring;
}

// Down before left before right.
int BaseFallDownCalculatorComponent::findTarget(int from) {
    // 0 can stand for staying because place 0 is a corner of the border. A canFallDown that
    // returns false may still have marked the piece as falling, and the slides are tried all the
    // same.
    if (canFallDown(from)) return from + 1;
    for (const Directions side : {Directions::LEFT, Directions::RIGHT})
        if (canSlide(from, side)) return beside(from, side) + 1;
    return 0;
}

// A piece that only waits for the cell below it, locked or just being left, already counts as falling.
bool BaseFallDownCalculatorComponent::canFallDown(int from) {
    const Place& target = places[from + 1];
    const bool isFree = isEmpty(target);
    const bool isBeingLeft = target.cell && target.cell->entity && target.cell->entity->behaveComponent.isFalling();
    // A missing cell below fails both tests, so the cell pointer is valid from here on. An exit is
    // refused because it is filled through its portal, not from above.
    if ((!isFree && !isBeingLeft) || hasWallBelow(from) || target.portal == Portal::OUT) return false;
    places[from].cell->entity->behaveComponent.isLogicFalling = true;
    return !target.isLocked && !target.cell->entity;
}

bool BaseFallDownCalculatorComponent::canSlide(int from, Directions side) {
    const int to = beside(from, side) + 1;
    const Place& target = places[to];
    Entity& entity = *places[from].cell->entity;
    if (!isEmpty(target) || target.portal == Portal::OUT || entity.is(EntityTypes::KEY)) return false;
    if (side == Directions::RIGHT && target.isLocked) return false; // only on the left does a piece wait for a lock
    if (!isSlideOpenByWalls(from, side) || !isSupplyCut(to)) return false;
    entity.behaveComponent.isLogicFalling = true;
    return !target.isLocked;
}

// A slide goes round the corner: sideways and down, or down and sideways. Missing cells have no walls.
bool BaseFallDownCalculatorComponent::isSlideOpenByWalls(int from, Directions side) const {
    // A wall between two cells may be stored on either of them, so both are asked, here as in
    // hasWallBelow.
    const auto isWallBeside = [&](int place) {
        return places[place].walls.has(side) || places[beside(place, side)].walls.has(opposite(side));
    };
    const bool sidewaysFirst = !isWallBeside(from) && !hasWallBelow(beside(from, side));
    const bool downFirst = !hasWallBelow(from) && !isWallBeside(from + 1);
    return sidewaysFirst || downFirst;
}

// Whether nothing can come down into the target from its own column.
bool BaseFallDownCalculatorComponent::isSupplyCut(int target) const {
    if (places[target].walls.has(Directions::UP)) return true;
    if (places[target].isEntry) return false;
    for (int above = target - 1; isOnBoard(above); --above) {
        const Place& place = places[above];
        // Pieces are tested before walls: one with a wall above it can still come down, though
        // hasVerticalWall would end the walk there.
        if (canFallFrom(above)) return false;
        if (place.portal == Portal::IN || isObstacle(place) || hasVerticalWall(place)) return true;
        if (place.portal == Portal::OUT) return !isOutPortalOpen(place);
        if (place.isEntry) return false;
        if (!place.cell && !place.isAboveEntries) return true;
    }
    return true;
}

bool BaseFallDownCalculatorComponent::isOutPortalOpen(const Place& exit) const {
    if (exit.isLocked) return false;
    const Place& entrance = places[exit.inPortal];
    if (entrance.cell && entrance.cell->entity && !isObstacle(entrance) && !hasWallBelow(exit.inPortal)) return true;

    // Nothing stands ready there: will something come?
    for (int above = exit.inPortal; isOnBoard(above); --above) {
        // The walk starts on the entrance itself, so that an obstacle or a wall there ends it too.
        const Place& place = places[above];
        if (canFallFrom(above)) return true;
        if (isObstacle(place) || hasVerticalWall(place)) return false;
        if (place.isEntry || (!place.cell && !place.isAboveEntries)) return true;
    }
    return false;
}

// Pieces that have come to rest on an entrance go on to its exit.
bool BaseFallDownCalculatorComponent::movePortalEntities() {
    bool isMoving = false;
    for (int row = rows - 1; row >= 0; --row)
        for (int column = 0; column < columns; ++column) {
            const int to = placeAt({column, row});
            const Place& exit = places[to];
            if (exit.portal != Portal::OUT || !isEmpty(exit)) continue;
            const Place& entrance = places[exit.inPortal];
            if (!entrance.cell || !entrance.cell->entity || entrance.isLocked) continue;
            Entity& entity = *entrance.cell->entity;
            if (!isCanFall(entity)) continue;
            // What only waits to go through matches nothing on the entrance: it already counts as falling.
            const bool isWaiting = exit.isLocked || entity.behaveComponent.isFalling();
            // Set only after isWaiting has been read, which would otherwise come out true every
            // time and let nothing through.
            entity.behaveComponent.isLogicFalling = true;
            if (isWaiting) continue;
            isMoving = true;
            // Kept by entrance, so a piece may go on through a chain of different portals. On its
            // second visit to the same entrance it stays there, and a new piece fills the exit.
            auto& passed = entity.behaveComponent.portalsPassed;
            if (std::ranges::find(passed, entrance.cell->positionInModel) == passed.end()) {
                passed.push_back(entrance.cell->positionInModel);
                move(exit.inPortal, to, true);
            } else
                enterNewEntity(to); // these portals feed each other: the gap would go round for ever
        }
    return isMoving;
}

bool BaseFallDownCalculatorComponent::enterNewEntities() {
    bool isEntering = false;
    for (const GridPosition position : entryCells) {
        const int at = placeAt(position);
        const Place& entry = places[at];
        if (!isEmpty(entry) || entry.portal == Portal::OUT || entry.isLocked || entry.walls.has(Directions::UP)) continue;
        enterNewEntity(at);
        isEntering = true;
    }
    return isEntering;
}

void BaseFallDownCalculatorComponent::enterNewEntity(int at) {
    Entity& entity = model->entityCreator->createEntity(GemColors::NONE); // its colour is decided later
    put(entity, places[at]);
    // Indices are kept instead of pointers because the vector of records grows and may move its
    // elements.
    recordOf[at] = static_cast<int>(fall.entityFallPositionData.size());
    auto& record = fall.entityFallPositionData.emplace_back();
    record.entity = &entity;
    record.isEntityNew = record.isFirstFallStep = true;
    // Called for the mark it leaves: this record says first step anyway, but without the mark the
    // piece's next step would count as the first again.
    takeFirstFall(entity);
    record.startFallPosition = places[at].cell->positionInModel;
    record.addFallPath(record.startFallPosition, false);
}

void BaseFallDownCalculatorComponent::move(int from, int to, bool isPortal) {
    Entity& entity = *places[from].cell->entity;
    int& known = recordOf[from];
    // A piece gets one record at its first move and extends it later: from row 3 by way of 4 to 5
    // gives start 3, path 4 and 5, end 5.
    if (known < 0) {
        known = static_cast<int>(fall.entityFallPositionData.size());
        auto& record = fall.entityFallPositionData.emplace_back();
        record.entity = &entity;
        record.isFirstFallStep = takeFirstFall(entity);
        record.startFallPosition = places[from].cell->positionInModel;
    }
    fall.entityFallPositionData[known].addFallPath(places[to].cell->positionInModel, isPortal);
    recordOf[to] = std::exchange(known, -1);
    places[from].cell->entity = nullptr;
    put(entity, places[to]);
}

void BaseFallDownCalculatorComponent::put(Entity& entity, const Place& place) {
    place.cell->entity = &entity;
    entity.behaveComponent.isLogicFalling = true;
    if (entity.is(EntityTypes::INGREDIENT) && place.isIngredientCatcher)
        entity.behaveComponent.isCatchedByIngredientCatcher = true;
}

// The first move that a piece ever makes is shown gathering speed.
bool BaseFallDownCalculatorComponent::takeFirstFall(Entity& entity) const {
    // A whole fall returns before the exchange, so a trial leaves the mark untouched.
    return extent == Extent::ONE_STEP && !std::exchange(entity.behaveComponent.isChangeFallState, true);
}

// A missing cell is neither empty nor an obstacle, so the upward walks have to test for it
// themselves.
bool BaseFallDownCalculatorComponent::isEmpty(const Place& place) {
    return place.cell && !place.cell->entity && !place.isBlockedByModifier;
}

bool BaseFallDownCalculatorComponent::isObstacle(const Place& place) {
    return place.cell && (place.isBlockedByModifier || (place.cell->entity && !isCanFall(*place.cell->entity)));
}

bool BaseFallDownCalculatorComponent::hasVerticalWall(const Place& place) {
    return place.walls.has(Directions::UP) || place.walls.has(Directions::DOWN);
}

bool BaseFallDownCalculatorComponent::hasWallBelow(int place) const {
    return places[place].walls.has(Directions::DOWN) || places[place + 1].walls.has(Directions::UP);
}

// Asks whether the piece may leave downwards, not whether the cell below is free or the lock open:
// a piece that is held for now still counts as supply.
bool BaseFallDownCalculatorComponent::canFallFrom(int place) const {
    const Place& start = places[place];
    return start.cell && start.cell->entity && !isObstacle(start) && !hasWallBelow(place) && start.portal != Portal::IN;
}
