/*
 * Picks the cells that a glider flies to. Each pick builds a TargetSearch, which first rules out
 * cells that are taken or hit by the launch, then asks up to two goals of the level for cells,
 * then goes through a fixed order of obstacles and pieces, and draws one of the best at random.
 * The pick joins the reserved list, so later searches, for this glider or another, pass it over
 * until it is cleared. The lists are narrowed by small filters that can be chained.
 */
#include "board/specials/glider_helper.h"

#include "board/model/level_model.h"
#include "board/model/obstacle_rules.h"
#include "engine/services.h"

#include <algorithm>
#include <functional>

namespace {

using Cells = std::vector<Cell*>;

bool has(std::span<Cell* const> cells, const Cell* cell) { return std::ranges::find(cells, cell) != cells.end(); }

Cells select(std::span<Cell* const> cells, const auto& fits) {
    Cells selected;
    std::ranges::copy_if(cells, std::back_inserter(selected), fits);
    return selected;
}
Cells preferred(Cells cells, const auto& isBetter) { // all of them when none is
    Cells better = select(cells, isBetter);
    return better.empty() ? cells : better;
}
// Keeps all that tie for the highest amount: of 1, 3 and 3 both threes stay. The count starts at
// 0, so if every amount is negative nothing is kept.
Cells withMost(Cells cells, const auto& amount) {
    int most = 0;
    for (const Cell* cell : cells) most = std::max(most, amount(*cell));
    return select(cells, [&](const Cell* cell) { return amount(*cell) == most; });
}

bool isCovered(const Cell* cell) { return cell->entity && isHaveAnyModifier(*cell->entity); }
// An ingredient doesn't count as a target; it is brought down by clearing what is under it.
bool holdsTarget(const Cell* cell) { return cell->entity && !isIngredient(*cell->entity); }

// A gem under a cover with 2 hit points, on a cell modifier with 1, gives 3. A cookie adds its own
// hit points. The hidden statue is left out, as it isn't one of the layers above itself.
int layers(const Cell& cell) { // hits until the cell is bare
    int total = 0;
    for (const Modifier& modifier : cell.modifiers.all())
        if (modifier.cellModifierType() != CellModifierTypes::HIDDEN_STATUE) total += modifier.hp;
    if (!cell.entity) return total;
    for (const Modifier& cover : cell.entity->modifiers.all()) total += cover.hp;
    return isCookie(*cell.entity) ? total + cell.entity->hp() : total;
}

// One request: which cells are open to it, and what each goal would like.
class TargetSearch {
public:
    TargetSearch(const LevelModel& model, const Cells& reserved, std::span<Cell* const> launchArea, const Cell& jetCell);

    Cell* choose(int selectedTargetIndex) const;

private:
    Cells candidates(int selectedTargetIndex) const;

    Cells forGoal(const Target& target) const;
    Cells forIngredient(IngredientTypes type) const;
    Cells forBonus(const Target& target) const;
    Cells forRemoval(const Target& target) const;
    Cells forStatues() const;

    Cells pieces(const auto& fits) const {
        return select(open, [&](const Cell* cell) { return cell->entity && fits(*cell->entity); });
    }
    Cells bonuses(BonusTypes type) const {
        return preferred(pieces([type](const Entity& entity) { return isCurrentBonus(entity, type); }), isCovered);
    }
    Cells anyBonus() const { return preferred(pieces(isBonus), isCovered); }
    // The amount reads the entity without a check; it may, because pieces() lets through only
    // cells that have one.
    Cells cookies() const {
        return withMost(preferred(pieces(isCookie), isCovered), [](const Cell& cell) { return cell.entity->hp(); });
    }
    // Only a negative answer means that the cover is absent; one with 0 hit points still counts.
    Cells covers(EntityModifierTypes type) const {
        return pieces([type](const Entity& entity) { return getModifierHitPoints(entity, type) >= 0; });
    }
    Cells obstacles(CellModifierTypes type) const {
        return select(open, [type](const Cell* cell) { return isContainModifier(*cell, type); });
    }
    Cells below(std::span<Cell* const> cells) const;

    const LevelModel& model;
    // Refers to the helper's own list, so a search must not outlive the helper, and open doesn't
    // follow later changes to that list.
    const Cells& reserved;
    const std::span<Cell* const> launchArea;
    Cells open;
};

// The launch also shakes wallpaper and windows two steps away.
TargetSearch::TargetSearch(const LevelModel& model, const Cells& reserved, std::span<Cell* const> launchArea, const Cell& jetCell)
    : model(model), reserved(reserved), launchArea(launchArea) {
    const auto isHitByLaunch = [&](const Cell& cell) {
        // The offset from the glider's cell is compared with the fixed list of distant neighbours;
        // other obstacles at that distance stay open.
        const GridPosition way = cell.positionInModel - jetCell.positionInModel;
        if (std::ranges::find(DISTANT_NEIGHBOURS, way) == DISTANT_NEIGHBOURS.end()) return false;
        return isContainModifier(cell, CellModifierTypes::WALLPAPER) ||
               (cell.entity && getModifierHitPoints(*cell.entity, EntityModifierTypes::WINDOW) >= 0);
    };
    open = select(model.getAllCells(), [&](const Cell* cell) {
        return cell != &jetCell && !has(launchArea, cell) && !has(reserved, cell) && !isHitByLaunch(*cell);
    });
}

Cell* TargetSearch::choose(int selectedTargetIndex) const {
    // A cell with a piece other than an ingredient beats one that holds only an obstacle.
    const Cells best = preferred(candidates(selectedTargetIndex), holdsTarget);
    // The upper bound is exclusive, so the size itself is never drawn as an index.
    return best.empty() ? nullptr : best[engine().random.whole(0, static_cast<int>(best.size()))];
}

Cells TargetSearch::candidates(int selectedTargetIndex) const {
    Cells found;
    // Stores the open ones among the cells in found and tells whether there are any. The filter is
    // needed because some goals look over the whole board and may name cells that are closed to
    // this glider.
    const auto offers = [&](const Cells& cells) {
        found = select(cells, [this](const Cell* cell) { return has(open, cell); });
        return !found.empty();
    };

    // The selected goal first, then the other of the first two: 0 gives 0 and 1, while 1 gives 1
    // and 0. A goal that is missing, completed or without an open cell passes the turn on.
    for (const int key : {selectedTargetIndex, selectedTargetIndex == 0 ? 1 : 0}) {
        const auto goal = model.targets.levelTargets.find(key);
        if (goal != model.targets.levelTargets.end() && !goal->second.isCompleted() && offers(forGoal(goal->second)))
            return found;
    }

    using On = CellModifierTypes;
    using Over = EntityModifierTypes;
    // The order is the priority. Evaluation stops at the first kind with an open cell, and found
    // then holds just that kind; moving an entry changes where gliders go.
    if (offers(obstacles(On::WALLPAPER)) || offers(obstacles(On::WALL)) || offers(covers(Over::CHAIN)) ||
        offers(covers(Over::WINDOW)) || offers(covers(Over::ICE)) || offers(obstacles(On::WOOD_BOX)) ||
        offers(obstacles(On::COLORED_WOOD_BOX)) || offers(cookies()) || offers(anyBonus()) || offers(below(obstacles(On::STONE))))
        return found;
    // The last resort. If this is empty too, choose() returns null and the glider gets no target.
    return pieces([](const Entity& entity) { return !isIngredient(entity) && !isCurrentBonus(entity, BonusTypes::GLIDER); });
}

Cells TargetSearch::forGoal(const Target& target) const {
    if (target.isIngredient()) return forIngredient(target.getIngredientType());
    if (target.isBonusCollect()) return forBonus(target);
    if (target.isRemovable()) return forRemoval(target);
    if (target.isGemCollect()) {
        const GemColors colour = target.getGemColor();
        // Covered gems of the colour come before bare ones, and among those left the ones under
        // the most layers win.
        return withMost(preferred(pieces([colour](const Entity& entity) { return isCurrentColor(entity, colour); }), isCovered),
                        layers);
    }
    if (target.isCookie()) return cookies();
    if (target.isCandle()) return obstacles(CellModifierTypes::BASKET);
    if (target.isApple()) return obstacles(CellModifierTypes::HAT);
    return {};
}

// An ingredient moves when what it stands on goes. One that is held has to be freed first.
Cells TargetSearch::forIngredient(IngredientTypes type) const {
    // Searches all cells, not just the open ones: an ingredient may itself be closed to the glider
    // while the cell under it is open.
    const Cells ingredients =
        select(model.getAllCells(), [type](const Cell* cell) { return isContainIngredientOfType(cell, type); });
    if (const Cells held = select(ingredients, isCovered); !held.empty()) return held;

    const auto isFree = [this](const Cell* cell) { return !has(reserved, cell) && !has(launchArea, cell); };
    // Filtered here already, so that supports which are all taken let the search go on to the
    // portals instead of ending it with cells that would be dropped later.
    if (const Cells supports = select(below(ingredients), isFree); !supports.empty()) return supports;

    Cells exits;
    // An ingredient at the entrance of a portal rests on what is at its other end, not on the cell
    // beneath.
    for (const Cell* cell : ingredients)
        if (const auto& portal = cell->portalAdditionalData; portal && portal->isInType)
            if (Cell* exit = model.getCell(portal->supporterPosition)) exits.push_back(exit);
    return select(exits, isFree);
}

Cells TargetSearch::below(std::span<Cell* const> cells) const {
    Cells found;
    for (const Cell* cell : cells) {
        Cell* lower = model.getCell(cell->positionInModel + step(Directions::DOWN));
        if (!lower) continue;
        // A cell without a piece counts only if it has a modifier and none of them is stone.
        const bool isObstacle =
            !lower->entity && isHaveAnyModifier(lower) && !isContainModifier(*lower, CellModifierTypes::STONE);
        if (holdsTarget(lower) || isObstacle) found.push_back(lower);
    }
    return found;
}

Cells TargetSearch::forBonus(const Target& target) const {
    if (target.collectGoal == Target::CollectTypes::BONUS) return anyBonus();
    Cells found = bonuses(target.getBonusType());
    // A rocket goal takes both directions. Each list prefers covered pieces for itself, so bare
    // horizontal rockets can stand beside covered ones of the goal's own type.
    if (target.isRocketCollect()) std::ranges::copy(bonuses(BonusTypes::ROCKET_H), std::back_inserter(found));
    return found;
}

Cells TargetSearch::forRemoval(const Target& target) const {
    if (target.isTulip()) return preferred(pieces(isTulip), isCovered);
    if (target.isHiddenStatueTarget()) return withMost(forStatues(), layers);
    // NONE means that the goal isn't a cover on a piece; it is then looked up among the cell
    // modifiers below.
    if (const EntityModifierTypes cover = target.getEntityModifierType(); cover != EntityModifierTypes::NONE)
        return withMost(covers(cover), [cover](const Cell& cell) { return getModifierHitPoints(*cell.entity, cover); });
    const CellModifierTypes type = target.getCellModifierType();
    if (type == CellModifierTypes::NONE || type == CellModifierTypes::PIE) return {}; // a pie goes by the colours around it
    return withMost(obstacles(type), [type](const Cell& cell) { return getModifierHitPoints(cell, type); });
}

// What still covers a statue.
Cells TargetSearch::forStatues() const {
    Cells found;
    for (const auto& [origin, size] : model.hiddenStatuesOriginCellsPosition)
        for (int x = 0; x < size.x; ++x)
            for (int y = 0; y < size.y; ++y)
                if (Cell* cell = model.getCell(origin + GridPosition{x, y});
                    isContainAnyModifierExcept(cell, OBSTACLES_UP_TO<Bulk::BURIED>))
                    found.push_back(cell);
    // Reserved cells have to go before withMost ranks the rest: if one of them had the most
    // layers, it alone could be kept and then be dropped as closed, leaving no target.
    return select(found, [this](const Cell* cell) { return !has(reserved, cell); });
}

}

std::vector<Cell*> GliderHelper::getGliderTargets(Cell& jetCell, std::span<Cell* const> gliderExplodeArea,
                                                  int selectedTargetIndex) {
    Cells targets;
    while (static_cast<int>(targets.size()) < numberOfTargets) {
        // Built anew in each round, because the cell reserved in the last one has to be closed in
        // this one.
        Cell* target = TargetSearch(model, reservedCellsAsTargets, gliderExplodeArea, jetCell).choose(selectedTargetIndex);
        // The result may hold fewer cells than numberOfTargets, or none.
        if (!target) break;
        targets.push_back(target);
        reservedCellsAsTargets.push_back(target);
    }
    return targets;
}
