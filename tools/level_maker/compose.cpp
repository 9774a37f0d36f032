#include "level_maker/compose.h"

#include "board/model/obstacle_rules.h"
#include "board/model/targets.h"

#include <algorithm>

namespace {

using Collect = Target::CollectTypes;
using Remove = Target::RemoveTypes;

const std::map<std::string, CellModifierTypes, std::less<>> ON_CELLS{
    {"parquet", CellModifierTypes::PARQUET},
    {"wallpaper", CellModifierTypes::WALLPAPER},
    {"wood_box", CellModifierTypes::WOOD_BOX},
    {"hidden_statue", CellModifierTypes::HIDDEN_STATUE},
    {"bottle", CellModifierTypes::BOTTLE},
    {"basket", CellModifierTypes::BASKET},
    {"initial_generation_blocker", CellModifierTypes::INITIAL_GENERATION_BLOCKER},
    {"tiles", CellModifierTypes::TILES},
    {"ingredient_catch", CellModifierTypes::INGREDIENT_CATCH},
    {"colored_wood_box", CellModifierTypes::COLORED_WOOD_BOX},
    {"hat", CellModifierTypes::HAT},
    {"pie", CellModifierTypes::PIE},
    {"chest", CellModifierTypes::CHEST}};
const std::map<std::string, EntityModifierTypes> COVERS{
    {"ice", EntityModifierTypes::ICE}, {"chain", EntityModifierTypes::CHAIN}, {"window", EntityModifierTypes::WINDOW}};

struct Piece {
    EntityTypes type;
    int subtype;
};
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

const std::map<std::string, Collect> COLLECTED{{"red_gem", Collect::RED_GEM},
                                               {"yellow_gem", Collect::YELLOW_GEM},
                                               {"blue_gem", Collect::BLUE_GEM},
                                               {"magenta_gem", Collect::MAGENTA_GEM},
                                               {"green_gem", Collect::GREEN_GEM},
                                               {"pink_gem", Collect::PINK_GEM},
                                               {"multicolor_gem", Collect::MULTICOLOR_GEM},
                                               {"ingredient_1", Collect::INGREDIENT_1},
                                               {"ingredient_2", Collect::INGREDIENT_2},
                                               {"cookie", Collect::COOCKIE},
                                               {"rocket", Collect::ROCKET},
                                               {"bonus", Collect::BONUS},
                                               {"glider", Collect::JET},
                                               {"bomb", Collect::BOMB},
                                               {"rainbow", Collect::RAINBOW},
                                               {"candle", Collect::CANDLE},
                                               {"apple", Collect::APPLE}};
const std::map<std::string, Remove> REMOVED{{"ice", Remove::ICE},         {"wood_box", Remove::WOOD_BOX},
                                            {"bottle", Remove::BOTTLE},   {"wallpaper", Remove::WALLPAPER},
                                            {"parquet", Remove::PARQUET}, {"hidden_statue", Remove::HIDDEN_STATUE},
                                            {"tulip", Remove::TULIP},     {"colored_wood_box", Remove::COLORED_WOOD_BOX},
                                            {"pie", Remove::PIE}};

constexpr LevelRtbaConfig HELP_ON_HARD_LEVELS{.loseRtba = 8, .loseAtt = 2, .extraB = 14};

GemColors colourOf(char letter) {
    return letter == '*' ? GemColors::MULTICOLOR : static_cast<GemColors>(COLOUR_LETTERS.find(letter) + 1);
}

class Composer {
public:
    Composer(const LevelPlan& plan, const Shape& shape, int moves) : plan(plan), shape(shape) {
        level.levelSize = GridPosition{shape.width, shape.height};
        level.countOfMoves = moves, level.colorLimit = plan.colours;
        level.levelComplexity = static_cast<LevelComplexity>(plan.complexity());
        if (level.levelComplexity >= LevelComplexity::HARD) level.rtba = HELP_ON_HARD_LEVELS;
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
        for (auto& [position, cell] : cells) level.gameField->push_back(std::move(cell));
        return std::move(level);
    }

private:
    void addPortal(GridPosition at, GridPosition other, bool isEntry) {
        Modifier portal(CellModifierTypes::PORTAL);
        portal.portalData = PortalAdditionalData{isEntry, {other.x, other.y}, {at.x, at.y}};
        cells[at].modifiers.push_back(std::move(portal));
    }

    void add(const Placed& placed, LevelCell& cell, GemColors colour) {
        const Thing& thing = *placed.thing;
        if (thing.name == "wall_side") return addSideWalls(cell, placed.area());
        if (thing.name == "wall_down") return cell.walls.set(Directions::DOWN, true);
        if (const auto found = ON_CELLS.find(thing.name); found != ON_CELLS.end())
            return addToCell(thing, cell, found->second, colour);

        LevelEntity& piece = cell.entity.emplace();
        const auto become = [&](EntityTypes type, int subtype) { piece.type = static_cast<int>(type), piece.subtype = subtype; };
        if (const auto cover = COVERS.find(thing.name); cover != COVERS.end()) {
            piece.modifiers.push_back(Modifier(cover->second, thing.hits)); // over a gem whose colour stays open
        } else if (thing.name == "tulip") {
            become(EntityTypes::TULIP, 1);
            piece.modifiers.push_back(Modifier(EntityModifierTypes::WINDOW, thing.hits));
        } else if (thing.name == "cookie")
            become(EntityTypes::COOKIE, thing.hits);
        else if (thing.name == "additional_moves")
            become(EntityTypes::ADDITIONAL_MOVES, thing.hits);
        else if (const auto known = PIECES.find(thing.name); known != PIECES.end())
            become(known->second.type, known->second.subtype);
        else
            throw BadPlan{"There is no \"" + thing.name + "\"."};
    }

    void addToCell(const Thing& thing, LevelCell& cell, CellModifierTypes type, GemColors colour) {
        Modifier modifier(type, thing.hits);
        if (type == CellModifierTypes::BASKET) modifier.hp = 8; // its candles
        if (type == CellModifierTypes::COLORED_WOOD_BOX || type == CellModifierTypes::BOTTLE) modifier.color = colour;
        if (type == CellModifierTypes::BOTTLE) {
            modifier.hp = 1;
            modifier.bottleDrops = {{0, BonusTypes::ROCKET_V}, {0, BonusTypes::ROCKET_H}};
            if (thing.hits > 1) modifier.bottleDrops.push_back({1, BonusTypes::GLIDER});
        }
        if (type != CellModifierTypes::HIDDEN_STATUE) return cell.modifiers.push_back(std::move(modifier));
        modifier.size = {thing.size.x, thing.size.y};
        cell.modifiers.insert(cell.modifiers.begin(), modifier); // below whatever else lies there
        cell.compositeItem = CompositeItem{.size = modifier.size};
    }

    // At the left and right edge of the place, where the board goes on.
    void addSideWalls(LevelCell& cell, const Cells& area) {
        for (const Directions side : {Directions::LEFT, Directions::RIGHT})
            if (const GridPosition next = cell.position + step(side); !area.contains(next) && shape.cells.contains(next))
                cell.walls.set(side, true);
    }

    void writeGoals() {
        level.levelTargets.emplace();
        for (const auto& [name, amount] : plan.goals) {
            RawTarget target;
            if (const auto removed = REMOVED.find(name); removed != REMOVED.end())
                target.type = static_cast<int>(Target::Types::REMOVE), target.subtype = static_cast<int>(removed->second);
            else if (const auto collected = COLLECTED.find(name); collected != COLLECTED.end()) {
                target.type = static_cast<int>(Target::Types::COLLECT), target.subtype = static_cast<int>(collected->second);
                target.limit = amount;
            } else
                throw BadPlan{"There is no goal \"" + name + "\"."};
            if (name.starts_with("ingredient")) target.posibleLevelCount = std::stoi(plan.refill.at(name));
            level.levelTargets->push_back(target);
        }
    }

    void writeRefill() {
        const auto figure = [&](const std::string& name) {
            const auto found = plan.refill.find(name);
            return found == plan.refill.end() ? 0 : std::stoi(found->second);
        };
        level.countIce = figure("ice"), level.countDoubleIce = figure("double_ice");
        if (const auto cookie = plan.refill.find("cookie"); cookie != plan.refill.end()) {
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

bool fillsCell(std::string_view thing) {
    const auto found = ON_CELLS.find(thing);
    return found != ON_CELLS.end() && rulesOf(found->second).bulk == Bulk::FULL;
}

LevelVO compose(const LevelPlan& plan, const Shape& shape, int moves) {
    LevelVO level = Composer(plan, shape, moves).compose();
    if (plan.lesson) layLesson(level, plan, shape);
    return level;
}
