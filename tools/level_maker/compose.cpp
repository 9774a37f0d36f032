/*
 * Builds a level from a row of the plan and a shape. A Composer sets size, moves and colours,
 * fills a map of cells with portals and placed things, adds goals and refill figures, and moves
 * the cells into the level; a lesson is laid over the finished cells last. Things are found by the
 * spelling of their names, which is matched against enum values and small tables, and a thing or
 * goal that nothing matches throws BadPlan.
 */
#include "level_maker/compose.h"

#include "board/model/obstacle_rules.h"
#include "board/model/targets.h"

#include <algorithm>
#include <cctype>

namespace {

const std::map<std::string, EntityModifierTypes> COVERS{
    {"ice", EntityModifierTypes::ICE}, {"chain", EntityModifierTypes::CHAIN}, {"window", EntityModifierTypes::WINDOW}};

struct Piece {
    EntityTypes type;
    int subtype;
};
// Asked last in add(). The hits of these things play no part, unlike those of cookie and
// additional_moves, where they become the subtype.
const std::map<std::string, Piece> PIECES{
    {"rocket_v", {EntityTypes::BONUS, static_cast<int>(BonusTypes::ROCKET_V)}},
    {"rocket_h", {EntityTypes::BONUS, static_cast<int>(BonusTypes::ROCKET_H)}},
    {"glider", {EntityTypes::BONUS, static_cast<int>(BonusTypes::GLIDER)}},
    {"bomb", {EntityTypes::BONUS, static_cast<int>(BonusTypes::BOMB)}},
    {"rainbow", {EntityTypes::BONUS, static_cast<int>(BonusTypes::RAINBOW)}},
    {"ingredient_1", {EntityTypes::INGREDIENT, static_cast<int>(IngredientTypes::INGREDIENT_1)}},
    {"ingredient_2", {EntityTypes::INGREDIENT, static_cast<int>(IngredientTypes::INGREDIENT_2)}},
    {"multicolor_gem", {EntityTypes::GEM, static_cast<int>(GemColors::MULTICOLOR)}},
    {"key", {EntityTypes::KEY, 1}}};

constexpr LevelRtbaConfig HELP_ON_HARD_LEVELS{.loseRtba = 8, .loseAtt = 2, .extraB = 14};

template <class E> E valueNamed(std::string_view thing) { // "wood_box" is WOOD_BOX, and NONE what there isn't
    std::string name(thing);
    // toupper is undefined for negative values, which a plain char can have; hence the unsigned
    // parameter.
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return valueOf<E>(name).value_or(E::NONE);
}

// The plan's words for two things differ from the enum's, JET and COOCKIE, so they are translated
// before the general lookup.
Target::CollectTypes collectGoalNamed(std::string_view thing) {
    if (thing == "glider") return Target::CollectTypes::JET;
    if (thing == "cookie") return Target::CollectTypes::COOCKIE;
    return valueNamed<Target::CollectTypes>(thing);
}

// The third of COLOUR_LETTERS gives 3. A letter that isn't among them gives 0, because npos + 1
// wraps around.
GemColors colourOf(char letter) {
    return letter == '*' ? GemColors::MULTICOLOR : static_cast<GemColors>(COLOUR_LETTERS.find(letter) + 1);
}

// Good for one level: compose() moves the cells and the level out, so it may run only once. The
// plan and the shape are held by reference and must outlive it.
class Composer {
public:
    Composer(const LevelPlan& plan, const Shape& shape, int moves) : plan(plan), shape(shape) {
        level.levelSize = GridPosition{shape.width, shape.height};
        level.countOfMoves = moves, level.colorLimit = plan.colours;
        level.levelComplexity = static_cast<LevelComplexity>(plan.complexity());
        if (level.levelComplexity >= LevelComplexity::HARD) level.rtba = HELP_ON_HARD_LEVELS;
        // Each cell of the shape gets an entry, even where nothing will lie. Portals and things
        // have to stay within the shape, since cells[] would otherwise make a new cell whose
        // position was never set.
        for (const GridPosition position : shape.cells) cells[position].position = position;
    }

    LevelVO compose() {
        for (const auto& [entry, exit] : shape.portals) addPortal(entry, exit, true), addPortal(exit, entry, false);
        for (const Placed& placed : lay(plan, shape)) {
            const auto colours = paint(placed, plan, shape);
            for (const GridPosition at : placed.at) add(placed, cells[at], colourOf(colours.at(at)));
        }
        writeGoals();
        writeRefill();
        level.gameField.emplace();
        // The cells come out in the map's order of positions, not in the order of placing.
        for (auto& [position, cell] : cells) level.gameField->push_back(std::move(cell));
        // level is a member, so without std::move it would be copied.
        return std::move(level);
    }

private:
    void addPortal(GridPosition at, GridPosition other, bool isEntry) {
        Modifier portal(CellModifierTypes::PORTAL);
        // The partner's place comes first, then its own: an entry at 2,5 whose exit is at 4,0
        // holds {4,0} and {2,5}, and the exit holds them the other way round.
        portal.portalData = PortalAdditionalData{isEntry, {other.x, other.y}, {at.x, at.y}};
        cells[at].modifiers.push_back(std::move(portal));
    }

    // Walls and cell modifiers are tried first and leave the cell's entity alone. Only what
    // remains becomes an entity, and emplace() replaces one that an earlier thing put there.
    void add(const Placed& placed, LevelCell& cell, GemColors colour) {
        const Thing& thing = *placed.thing;
        if (thing.name == "wall_side") return addSideWalls(cell, placed.area());
        if (thing.name == "wall_down") return cell.walls.set(Directions::DOWN, true);
        if (const auto obstacle = valueNamed<CellModifierTypes>(thing.name); obstacle != CellModifierTypes::NONE)
            return addToCell(thing, cell, obstacle, colour);

        LevelEntity& piece = cell.entity.emplace();
        const auto become = [&](EntityTypes type, int subtype) { piece.type = static_cast<int>(type), piece.subtype = subtype; };
        if (const auto cover = COVERS.find(thing.name); cover != COVERS.end()) {
            piece.modifiers.push_back(Modifier(cover->second, thing.hits)); // over a gem whose colour stays open
        } else if (thing.name == "tulip") {
            become(EntityTypes::TULIP, 1);
            // The hits go to the window, not to the tulip behind it.
            piece.modifiers.push_back(Modifier(EntityModifierTypes::WINDOW, thing.hits));
        } else if (thing.name == "cookie")
            become(EntityTypes::COOKIE, thing.hits);
        else if (thing.name == "additional_moves")
            become(EntityTypes::ADDITIONAL_MOVES, thing.hits);
        else if (const auto known = PIECES.find(thing.name); known != PIECES.end())
            become(known->second.type, known->second.subtype);
        else
            throw BadPlan{"Level " + std::to_string(plan.level) + ": there is no \"" + thing.name + "\"."};
    }

    void addToCell(const Thing& thing, LevelCell& cell, CellModifierTypes type, GemColors colour) {
        Modifier modifier(type, thing.hits);
        if (type == CellModifierTypes::BASKET) modifier.hp = 8; // its candles
        if (type == CellModifierTypes::COLORED_WOOD_BOX || type == CellModifierTypes::BOTTLE) modifier.color = colour;
        if (type == CellModifierTypes::BOTTLE) {
            // A bottle's hits choose its drops instead of its hp: 1 gives the two rockets, 2 or
            // more the glider as well.
            modifier.hp = 1;
            modifier.bottleDrops = {{0, BonusTypes::ROCKET_V}, {0, BonusTypes::ROCKET_H}};
            if (thing.hits > 1) modifier.bottleDrops.push_back({1, BonusTypes::GLIDER});
        }
        if (type != CellModifierTypes::HIDDEN_STATUE) return cell.modifiers.push_back(std::move(modifier));
        // Only a statue gets this far. Its size is needed in the modifier and in the
        // compositeItem, so the modifier is copied into the cell and not moved.
        modifier.size = {thing.size.x, thing.size.y};
        cell.modifiers.insert(cell.modifiers.begin(), modifier); // below whatever else lies there
        cell.compositeItem = CompositeItem{.size = modifier.size};
    }

    // At the left and right edge of the place, where the board goes on.
    void addSideWalls(LevelCell& cell, const Cells& area) {
        // A place over x 3 and 4 gets a left wall at 3 and a right wall at 4, with none between
        // them and none where the shape ends.
        for (const Directions side : {Directions::LEFT, Directions::RIGHT})
            if (const GridPosition next = cell.position + step(side); !area.contains(next) && shape.cells.contains(next))
                cell.walls.set(side, true);
    }

    void writeGoals() {
        level.levelTargets.emplace();
        for (const auto& [name, amount] : plan.goals) {
            std::optional<RawTarget> target = goalNamed(name);
            if (!target) throw BadPlan{"Level " + std::to_string(plan.level) + ": there is no goal \"" + name + "\"."};
            target->limit = amount;
            // An ingredient goal needs a refill entry of the same name; at() throws without one.
            if (name.starts_with("ingredient")) target->posibleLevelCount = std::stoi(plan.refill.at(name));
            level.levelTargets->push_back(*target);
        }
    }

    void writeRefill() {
        // A name that the refill doesn't mention counts as 0.
        const auto figure = [&](const std::string& name) {
            const auto found = plan.refill.find(name);
            return found == plan.refill.end() ? 0 : std::stoi(found->second);
        };
        level.countIce = figure("ice"), level.countDoubleIce = figure("double_ice");
        if (const auto cookie = plan.refill.find("cookie"); cookie != plan.refill.end()) {
            // "5:2" means 5 cookies with 2 lives, and "5" means 5 with 1. stoi stops at the colon
            // by itself.
            const std::size_t colon = cookie->second.find(':');
            level.countCookies = std::stoi(cookie->second);
            level.cookieStartLives = colon == std::string::npos ? 1 : std::stoi(cookie->second.substr(colon + 1));
        }
    }

    const LevelPlan& plan;
    const Shape& shape;
    LevelVO level;
    std::map<GridPosition, LevelCell> cells;
};

}

// A name that is no cell modifier is looked up as NONE, so rulesOf has to answer for that too.
bool fillsCell(std::string_view thing) { return rulesOf(valueNamed<CellModifierTypes>(thing)).bulk == Bulk::FULL; }

// Collecting is tried before removing, so a name that both enums know becomes a thing to collect.
std::optional<RawTarget> goalNamed(std::string_view name) {
    const auto collected = collectGoalNamed(name);
    if (collected != Target::CollectTypes::NONE)
        return RawTarget{.type = static_cast<int>(Target::Types::COLLECT), .subtype = static_cast<int>(collected)};
    Target target;
    target.type = Target::Types::REMOVE, target.removeGoal = valueNamed<Target::RemoveTypes>(name);
    // An unknown name arrives here as NONE, and this is the only check that can turn it away.
    if (!target.isRemovalCounted()) return std::nullopt;
    return RawTarget{.type = static_cast<int>(target.type), .subtype = static_cast<int>(target.removeGoal)};
}

LevelVO compose(const LevelPlan& plan, const Shape& shape, int moves) {
    LevelVO level = Composer(plan, shape, moves).compose();
    if (plan.lesson) layLesson(level, plan, shape);
    return level;
}
