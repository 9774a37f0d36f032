#include "board/model/fall_circuits.h"

#include "board/model/obstacle_rules.h"

#include <algorithm>

namespace {

class FallMap {
public:
    explicit FallMap(const LevelVO& level);
    std::optional<GridPosition> findCircuit();

private:
    enum class Supply { UNKNOWN, BEING_ASKED, ENDLESS, DRY, CIRCLING }; // what refills a gap, in the long run
    struct Place {                                                      // missing ones surround the board
        const LevelCell* cell = nullptr;
        const PortalAdditionalData* portal = nullptr;
        bool isEntry = false;
        bool canOpen = false; // play can take away what shuts it, or its walls
        bool isShutAtStart = false, isShut = false;
        Walls walls;
        Supply supply = Supply::UNKNOWN;
    };

    int placeAt(GridPosition position) const { return (position.x + 1) * (rows + 2) + position.y + 1; }
    int beside(int place, Directions side) const { return side == Directions::LEFT ? place - rows - 2 : place + rows + 2; }

    void read(const LevelCell& cell);
    void markEntries();
    void open(Place& place, bool isOpen);
    std::optional<GridPosition> findCircuitNow();

    Supply supplyOf(int place);
    Supply findSupply(int place);
    bool canLeave(int from) const { return places[from].cell && !places[from].isShut; }
    bool isEntrance(int place) const { return places[place].portal && places[place].portal->isInType; }
    bool hasWallBelow(int place) const {
        return places[place].walls.has(Directions::DOWN) || places[place + 1].walls.has(Directions::UP);
    }
    bool isSlideOpen(int from, Directions side) const;

    int rows;
    std::vector<Place> places;
};

FallMap::FallMap(const LevelVO& level) : rows(level.levelSize->y), places((level.levelSize->x + 2) * (rows + 2)) {
    for (const LevelCell& cell : *level.gameField) read(cell);
    markEntries();
}

void FallMap::read(const LevelCell& cell) {
    Place& place = places[placeAt(cell.position)];
    place.cell = &cell;
    bool isHeldForEver = false;
    for (const Modifier& modifier : cell.modifiers) {
        const CellModifierTypes type = modifier.cellModifierType();
        if (type == CellModifierTypes::PORTAL && !place.portal) place.portal = &*modifier.portalData;
        if (type == CellModifierTypes::BASKET)
            for (const GridPosition part : BASKET_CELLS) places[placeAt(cell.position + part)].isShutAtStart = true;
        else if (rulesOf(type).bulk == Bulk::FULL) {
            place.isShutAtStart = true;
            isHeldForEver |= rulesOf(type).isPermanent;
        }
    }
    if (cell.entity)
        for (const Modifier& cover : cell.entity->modifiers)
            place.isShutAtStart |= cover.entityModifierType() != EntityModifierTypes::ICE;
    place.canOpen = !isHeldForEver;
}

// As in play: fall doors where there are any, else the top of every column.
void FallMap::markEntries() {
    const auto isDoor = [](const Place& place) {
        return place.cell && std::ranges::any_of(place.cell->modifiers, [](const Modifier& modifier) {
                   return modifier.cellModifierType() == CellModifierTypes::FALL_DOOR;
               });
    };
    const bool hasDoors = std::ranges::any_of(places, isDoor);
    bool isTopKnown = false;
    for (std::size_t i = 0; i < places.size(); ++i) {
        if (i % (rows + 2) == 0) isTopKnown = false;
        places[i].isEntry =
            hasDoors ? isDoor(places[i]) : places[i].cell && !std::exchange(isTopKnown, isTopKnown || places[i].cell);
    }
}

void FallMap::open(Place& place, bool isOpen) {
    if (!place.cell || !place.canOpen) return;
    place.isShut = place.isShutAtStart && !isOpen;
    place.walls = isOpen ? Walls() : place.cell->walls;
}

// Play removes what is in the way in any order; each thing is looked at as the first and as the last to go.
std::optional<GridPosition> FallMap::findCircuit() {
    if (std::ranges::none_of(places, [](const Place& place) { return place.portal; })) return std::nullopt;
    for (Place& place : places) {
        place.isShut = place.isShutAtStart;
        if (place.cell) place.walls = place.cell->walls;
    }
    for (const bool isAllOpen : {false, true}) {
        for (Place& place : places) open(place, isAllOpen);
        if (const auto found = findCircuitNow()) return found;
        for (Place& place : places) {
            if (!place.cell || (!place.isShutAtStart && place.cell->walls == Walls())) continue;
            open(place, !isAllOpen);
            if (const auto found = findCircuitNow()) return found;
            open(place, isAllOpen);
        }
    }
    return std::nullopt;
}

std::optional<GridPosition> FallMap::findCircuitNow() {
    for (Place& place : places) place.supply = Supply::UNKNOWN;
    for (std::size_t i = 0; i < places.size(); ++i)
        if (canLeave(static_cast<int>(i)) && supplyOf(static_cast<int>(i)) == Supply::CIRCLING) return places[i].cell->position;
    return std::nullopt;
}

FallMap::Supply FallMap::supplyOf(int place) {
    Supply& supply = places[place].supply;
    if (supply == Supply::BEING_ASKED) return Supply::CIRCLING;
    if (supply != Supply::UNKNOWN) return supply;
    supply = Supply::BEING_ASKED;
    return supply = findSupply(place);
}

// Who fills a gap there: an exit has its entrance; else the piece above, a new one, the one above on the left, on the right.
FallMap::Supply FallMap::findSupply(int place) {
    const Place& gap = places[place];
    const auto ask = [&](int from) { return canLeave(from) ? supplyOf(from) : Supply::DRY; };
    if (gap.portal && !gap.portal->isInType) return ask(placeAt(gap.portal->supporterPosition));
    if (!hasWallBelow(place - 1) && !isEntrance(place - 1))
        if (const Supply above = ask(place - 1); above != Supply::DRY) return above;
    if (gap.isEntry && !gap.walls.has(Directions::UP)) return Supply::ENDLESS;
    for (const Directions side : {Directions::RIGHT, Directions::LEFT}) { // the way of the slide
        const int from = beside(place, opposite(side)) - 1;
        if (isEntrance(from) || !isSlideOpen(from, side)) continue;
        if (const Supply slide = ask(from); slide != Supply::DRY) return slide;
    }
    return Supply::DRY;
}

bool FallMap::isSlideOpen(int from, Directions side) const {
    const auto isWallBeside = [&](int place) {
        return places[place].walls.has(side) || places[beside(place, side)].walls.has(opposite(side));
    };
    return (!isWallBeside(from) && !hasWallBelow(beside(from, side))) || (!hasWallBelow(from) && !isWallBeside(from + 1));
}

}

std::optional<GridPosition> findFallCircuit(const LevelVO& level) { return FallMap(level).findCircuit(); }
