// What a level needs so that it can be played to its end.

#include "board/model/fall_circuits.h"
#include "board/model/level_file.h"
#include "board/model/obstacle_rules.h"
#include "board/model/pictures.h"
#include "engine/names.h"
#include "engine/resources.h"

#include <algorithm>
#include <map>
#include <string>

namespace {

constexpr int MAX_COLUMNS = 11, MAX_ROWS = 9; // what a screen shows
constexpr int LARGEST_FIGURE = 1'000'000;     // sums and products of them stay numbers
constexpr int MIN_COLOURS = 3, MAX_COLOURS = 6;
constexpr GridPosition NOWHERE = PortalAdditionalData{}.supporterPosition; // where the file names no partner

using Type = CellModifierTypes;
template <class E> std::string named(E type) { return std::string(nameOf(type)); }
std::string text(int number) { return std::to_string(number); }
std::string text(GridPosition position) { return text(position.x) + "," + text(position.y); }
bool losesHitPoints(Type type) { // a pie has as many as slices, whatever the file says
    return rulesOf(type).reach != 0 && !rulesOf(type).isPermanent && type != Type::PIE;
}
template <class E> bool isKnown(int value) { return value > 0 && value < std::ssize(VALUES<E>); }
template <class E> bool isWithin(int value, E first, E last) {
    return value >= static_cast<int>(first) && value <= static_cast<int>(last);
}

class Check {
public:
    Check(const LevelVO& level, LevelCheckFor reader) : level(level), reader(reader) {}

    std::vector<std::string> run() {
        if (!level.levelSize) tell("levelSize", "is missing");
        if (!level.levelTargets || level.levelTargets->empty()) tell("levelTargets", "there is no goal");
        if (!level.gameField || level.gameField->empty()) tell("gameField", "there are no cells");
        if (!faults.empty()) return std::move(faults);

        checkFigures();
        checkPositions();
        if (!faults.empty()) return std::move(faults);
        for (const LevelCell& cell : *level.gameField) checkCell(cell);
        for (std::size_t i = 0; i < level.levelTargets->size(); ++i)
            checkTarget("target " + std::to_string(i), (*level.levelTargets)[i]);
        if (!faults.empty()) return std::move(faults);
        if (const auto cell = findFallCircuit(level)) tell(nameOfCell(*cell), "pieces go round and round through its portals");
        return std::move(faults);
    }

private:
    void tell(const std::string& record, const std::string& reason) { faults.push_back(record + ": " + reason); }
    void tellMakers(const std::string& record, const std::string& reason) { // play puts up with it
        if (reader == LevelCheckFor::MAKERS) tell(record, reason);
    }
    void needPicture(const std::string& record, const std::string& thing, const Picture* picture) {
        if (!picture && resources::areThere()) tell(record, "there is no picture of " + thing);
    }
    void needPicture(const std::string& record, EntityTypes piece, int number) {
        needPicture(record, named(piece) + " " + text(number), pictureOfPiece(static_cast<int>(piece), number));
    }
    static std::string nameOfCell(GridPosition position) { return "cell " + text(position); }
    const LevelCell* cellAt(GridPosition position) const {
        const auto found = cells.find(position);
        return found == cells.end() ? nullptr : found->second;
    }
    static const Modifier* find(const LevelCell& cell, Type type) {
        const auto found = std::ranges::find(cell.modifiers, static_cast<int>(type), &Modifier::type);
        return found == cell.modifiers.end() ? nullptr : &*found;
    }
    bool hasStatueTarget() const {
        return std::ranges::any_of(*level.levelTargets, [](const RawTarget& target) {
            return target.type == static_cast<int>(Target::Types::REMOVE) &&
                   target.subtype == static_cast<int>(Target::RemoveTypes::HIDDEN_STATUE);
        });
    }

    void checkFigures() {
        const GridPosition size = *level.levelSize;
        if (size.x < 1 || size.y < 1 || size.x > MAX_COLUMNS || size.y > MAX_ROWS)
            tell("levelSize", "must lie between 1,1 and " + text({MAX_COLUMNS, MAX_ROWS}) + ", not " + text(size));
        if (level.countOfMoves < 1) tell("countOfMoves", "there are no moves");
        for (const auto& [name, figure] : {std::pair{"countOfMoves", level.countOfMoves},
                                           {"countMultyColor", level.countMultyColor},
                                           {"countCookies", level.countCookies},
                                           {"countIce", level.countIce},
                                           {"countDoubleIce", level.countDoubleIce},
                                           {"rtba.loseRtba", level.rtba.loseRtba},
                                           {"rtba.loseAtt", level.rtba.loseAtt},
                                           {"rtba.extraB", level.rtba.extraB}})
            checkFigure(name, figure);
        if (level.colorLimit < MIN_COLOURS || level.colorLimit > MAX_COLOURS)
            tell("colorLimit", "must be " + text(MIN_COLOURS) + " to " + text(MAX_COLOURS) + ", not " + text(level.colorLimit));
        if (level.countCookies > 0) needPicture("cookieStartLives", EntityTypes::COOKIE, std::max(level.cookieStartLives, 1));
    }

    void checkFigure(const std::string& record, int figure) {
        if (figure > LARGEST_FIGURE || figure < -LARGEST_FIGURE) tell(record, "no figure is as large as " + text(figure));
    }

    void checkPositions() {
        const GridPosition size = *level.levelSize;
        for (const LevelCell& cell : *level.gameField) {
            const GridPosition at = cell.position;
            if (at.x < 0 || at.y < 0 || at.x >= size.x || at.y >= size.y)
                tell(nameOfCell(at), "lies outside the board");
            else if (!cells.emplace(at, &cell).second)
                tell(nameOfCell(at), "has two records");
        }
    }

    void checkCell(const LevelCell& cell) {
        const std::string name = nameOfCell(cell.position);
        int blocking = 0;
        for (const Modifier& modifier : cell.modifiers) {
            if (modifier.type < 1 || modifier.type >= static_cast<int>(OBSTACLES.size())) {
                tell(name, "there is no obstacle of type " + text(modifier.type));
                continue;
            }
            const Type type = modifier.cellModifierType();
            if (find(cell, type) != &modifier) { // the first one counts
                tellMakers(name, "has two of " + named(type));
                continue;
            }
            if (modifier.hp < 1 && losesHitPoints(type)) tell(name, named(type) + " has no hit points");
            checkFigure(name, modifier.hp);
            blocking += rulesOf(type).bulk == Bulk::FULL;
            checkModifier(cell, modifier, name);
        }
        if (blocking > 1) tell(name, "only one obstacle can fill it");
        if (cell.entity) checkEntity(*cell.entity, name);
    }

    void checkModifier(const LevelCell& cell, const Modifier& modifier, const std::string& name) {
        switch (modifier.cellModifierType()) {
        case Type::BASKET: checkBasket(cell, name); break;
        case Type::HIDDEN_STATUE: checkStatue(cell, modifier, name); break;
        case Type::PORTAL: checkPortal(cell, modifier, name); break;
        case Type::INGREDIENT_CATCH:
            if (find(cell, Type::PORTAL)) tell(name, "no ingredient is ever collected on a portal");
            break;
        case Type::BOTTLE: checkBottle(modifier, name); break;
        case Type::COLORED_WOOD_BOX:
            if (modifier.color <= GemColors::NONE || static_cast<int>(modifier.color) > level.colorLimit)
                tellMakers(name, "no gem of this level has the colour of the box");
            break;
        default: break;
        }
    }

    void checkBasket(const LevelCell& cell, const std::string& name) {
        for (const GridPosition part : BASKET_CELLS) {
            const LevelCell* under = cellAt(cell.position + part);
            if (!under) {
                tell(name, "the basket needs a cell at " + text(cell.position + part));
                continue;
            }
            if (!baskets.emplace(under->position, cell.position).second) tell(name, "two baskets share " + text(under->position));
            if (under != &cell && std::ranges::any_of(under->modifiers, [](const Modifier& other) {
                    return other.cellModifierType() != Type::BASKET && rulesOf(other.cellModifierType()).bulk == Bulk::FULL;
                }))
                tell(name, "the basket stands on another obstacle at " + text(under->position));
        }
    }

    void checkStatue(const LevelCell& cell, const Modifier& statue, const std::string& name) {
        if (!cell.compositeItem) return tell(name, "the hidden statue has no compositeItem");
        const GridPosition size = statue.size, flying = cell.compositeItem->size, room = *level.levelSize - cell.position;
        if (flying != size) tellMakers(name, "the hidden statue and its compositeItem differ in size");
        if (size.x < 1 || size.y < 1 || std::max(size.x, flying.x) > room.x || std::max(size.y, flying.y) > room.y)
            return tell(name, "the hidden statue doesn't lie on the board");
        needPicture(name, "a hidden statue of " + text(size), pictureOfStatue(statue));
        if (!hasStatueTarget()) return;
        if (statue.hp != 1) tell(name, "a hidden statue that is a goal has one hit point");
        const GridPosition last = cell.position + size - GridPosition{1, 1};
        for (GridPosition at = cell.position; at.x <= last.x; ++at.x)
            for (at.y = cell.position.y; at.y <= last.y; ++at.y) {
                const LevelCell* above = cellAt(at);
                if (!above) continue;
                for (const Modifier& cover : above->modifiers)
                    if (rulesOf(cover.cellModifierType()).isPermanent)
                        tell(name,
                             "the hidden statue is never found under " + named(cover.cellModifierType()) + " at " + text(at));
                if (above != &cell && find(*above, Type::HIDDEN_STATUE))
                    tell(name, "another hidden statue lies on it at " + text(at));
            }
    }

    // An entry needn't name its exit, which names it.
    GridPosition partnerOf(GridPosition position, const PortalAdditionalData& portal) const {
        if (!portal.isInType || portal.supporterPosition != NOWHERE) return portal.supporterPosition;
        for (const auto& [exit, cell] : cells)
            if (const Modifier* other = find(*cell, Type::PORTAL);
                other && other->portalData && !other->portalData->isInType && other->portalData->supporterPosition == position)
                return exit;
        return NOWHERE;
    }

    void checkPortal(const LevelCell& cell, const Modifier& portal, const std::string& name) {
        if (!portal.portalData) return tell(name, "the portal has no portalData");
        const bool isEntry = portal.portalData->isInType;
        if (isEntry && portal.portalData->supporterPosition == NOWHERE) tellMakers(name, "the portal doesn't say where it leads");
        const GridPosition partner = partnerOf(cell.position, *portal.portalData);
        const LevelCell* other = cellAt(partner);
        const Modifier* back = other ? find(*other, Type::PORTAL) : nullptr;
        const std::string where = text(partner);
        if (!back || !back->portalData || back->portalData->isInType == isEntry)
            tell(name, std::string("the portal needs an ") + (isEntry ? "exit" : "entry") + " at " + where);
        else if (cell.position != partnerOf(partner, *back->portalData))
            tell(name, "the portal at " + where + " belongs to another one");
    }

    void checkBottle(const Modifier& bottle, const std::string& name) {
        const bool isAnyColour = bottle.color == GemColors::MULTICOLOR;
        if (!isAnyColour && (bottle.color <= GemColors::NONE || static_cast<int>(bottle.color) > level.colorLimit))
            tellMakers(name, "no gem of this level has the colour of the bottle");
        for (const BottleDrop& drop : bottle.bottleDrops)
            if (!isWithin(static_cast<int>(drop.bonusType), BonusTypes::NONE, BonusTypes::RAINBOW)) // NONE: nothing comes out
                tell(name, "a drop of the bottle is no special piece");
    }

    void checkEntity(const LevelEntity& entity, const std::string& name) {
        bool isKnown = true;
        switch (entity.entityType()) {
        case EntityTypes::GEM: isKnown = isWithin(entity.subtype, GemColors::RED, GemColors::MULTICOLOR); break;
        case EntityTypes::BONUS: isKnown = isWithin(entity.subtype, BonusTypes::ROCKET_V, BonusTypes::RAINBOW); break;
        case EntityTypes::INGREDIENT: isKnown = ::isKnown<IngredientTypes>(entity.subtype); break;
        case EntityTypes::COOKIE:
        case EntityTypes::ADDITIONAL_MOVES: isKnown = entity.subtype > 0; break;
        case EntityTypes::NONE: // a gem whose colour the level leaves open
        case EntityTypes::TULIP:
        case EntityTypes::KEY: break;
        default: isKnown = false;
        }
        if (!isKnown)
            tell(name, "there is no piece of type " + text(entity.type) + ", " + text(entity.subtype));
        else if (entity.entityType() != EntityTypes::NONE)
            needPicture(name, entity.entityType(), entity.subtype);
        for (const Modifier& modifier : entity.modifiers) {
            if (!isWithin(modifier.type, EntityModifierTypes::ICE, EntityModifierTypes::WINDOW))
                tell(name, "nothing of type " + text(modifier.type) + " can cover a piece");
            else if (modifier.hp < 1)
                tell(name, named(modifier.entityModifierType()) + " on the piece has no hit points");
            checkFigure(name, modifier.hp);
        }
    }

    void checkTarget(const std::string& name, const RawTarget& raw) {
        LevelTargets targets;
        targets.createTargetByType(raw.type, raw.subtype);
        checkFigure(name, raw.limit);
        checkFigure(name, raw.posibleLevelCount);
        const Target& target = targets.levelTargets.at(0);
        if (target.isCollectable() && isKnown<Target::CollectTypes>(raw.subtype)) {
            if (raw.limit == 0) return tellMakers(name, "there is nothing to collect"); // so it is reached already
            if (raw.limit < 0) tell(name, "nobody can collect less than nothing");
            if (target.isGemCollect() && target.getGemColor() != GemColors::MULTICOLOR && raw.subtype > level.colorLimit)
                tell(name, "no gem of this level has this colour");
            if (!isBroughtIn(target, raw) && countOnBoard(target) < raw.limit)
                tell(name, "the level never brings in enough of these");
        } else if (target.isRemovable() && isKnown<Target::RemoveTypes>(raw.subtype)) {
            if (!target.isRemovalCounted())
                tellMakers(name, "removing " + named(target.removeGoal) + " is never counted");
            else if (!isOnBoard(target))
                tellMakers(name, "there is no " + named(target.removeGoal) + " on the board"); // likewise
            else
                checkReach(name, target);
        } else
            tell(name, "there is no goal of type " + text(raw.type) + ", " + text(raw.subtype));
    }

    // What lies under an obstacle that takes every hit and stays is never removed.
    void checkReach(const std::string& name, const Target& target) {
        for (const LevelCell& cell : *level.gameField) {
            if (!find(cell, target.getCellModifierType())) continue;
            for (const Modifier& above : cell.modifiers)
                if (const ObstacleRules& rules = rulesOf(above.cellModifierType()); rules.isPermanent && rules.reach != 0)
                    tell(name, named(target.removeGoal) + " at " + text(cell.position) + " is never removed under " +
                                   named(above.cellModifierType()));
        }
    }

    // Whether play has more of them than the board holds at the start.
    bool isBroughtIn(const Target& target, const RawTarget& raw) const {
        if (target.isIngredient()) return raw.posibleLevelCount > 0;
        if (target.isCookie()) return level.countCookies > 0;
        if (target.getGemColor() == GemColors::MULTICOLOR) return false; // no refill makes them
        if (target.isApple()) return std::ranges::any_of(*level.gameField, [](auto& cell) { return find(cell, Type::HAT); });
        return !target.isCandle();
    }

    std::int64_t countOnBoard(const Target& target) const { // candles may be as many as a file can write
        std::int64_t count = 0;
        for (const LevelCell& cell : *level.gameField) {
            if (const Modifier* basket = find(cell, Type::BASKET); basket && target.isCandle()) count += basket->hp;
            if (!cell.entity) continue;
            switch (cell.entity->entityType()) {
            case EntityTypes::GEM: count += cell.entity->subtype == static_cast<int>(target.getGemColor()); break;
            case EntityTypes::INGREDIENT: count += cell.entity->subtype == static_cast<int>(target.getIngredientType()); break;
            case EntityTypes::COOKIE: count += target.isCookie(); break;
            default: break;
            }
        }
        return count;
    }

    bool isOnBoard(const Target& target) const {
        return std::ranges::any_of(*level.gameField, [&](const LevelCell& cell) {
            if (target.isCellModifier()) return find(cell, target.getCellModifierType()) != nullptr;
            if (target.isTulip()) return cell.entity && cell.entity->entityType() == EntityTypes::TULIP;
            return cell.entity && std::ranges::find(cell.entity->modifiers, static_cast<int>(target.getEntityModifierType()),
                                                    &Modifier::type) != cell.entity->modifiers.end();
        });
    }

    const LevelVO& level;
    const LevelCheckFor reader;
    std::vector<std::string> faults;
    std::map<GridPosition, const LevelCell*> cells;
    std::map<GridPosition, GridPosition> baskets; // by the cells they cover
};

}

std::vector<std::string> checkLevel(const LevelVO& level, LevelCheckFor reader) { return Check(level, reader).run(); }
