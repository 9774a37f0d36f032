#include "board/model/board_text.h"

#include "board/model/board_builder.h"
#include "board/model/entity_pool.h"
#include "board/model/level_model.h"
#include "board/model/obstacle_rules.h"
#include "engine/fail.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <sstream>

namespace {

constexpr std::string_view GEMS = " rybmgp*", BONUSES = " VHGBR", COVERS = " icw";
constexpr int UNREACHABLE_LIMIT = 9999;

using Rows = std::vector<std::vector<std::string>>;
struct Blocks {
    Rows pieces, cells;
};

[[noreturn]] void mistake(std::string_view token) { fail("a board can't hold \"" + std::string(token) + "\""); }

Blocks split(std::string_view text) {
    std::vector<Rows> blocks(1);
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::vector<std::string> row;
        for (std::string word; words >> word;) row.push_back(word);
        if (!row.empty())
            blocks.back().push_back(std::move(row));
        else if (!blocks.back().empty())
            blocks.emplace_back();
    }
    if (blocks.back().empty()) blocks.pop_back();
    if (blocks.empty() || blocks.size() > 2) fail("a board has one block of pieces, and one of what lies on the cells");
    Blocks read{std::move(blocks[0]), blocks.size() > 1 ? std::move(blocks[1]) : Rows{}};
    const std::size_t columns = read.pieces[0].size();
    const auto fits = [&](const Rows& rows) {
        return rows.size() == read.pieces.size() && std::ranges::all_of(rows, [&](auto& row) { return row.size() == columns; });
    };
    if (!fits(read.pieces) || (!read.cells.empty() && !fits(read.cells)))
        fail("all rows of a board have one length:\n" + std::string(text));
    return read;
}

class Reader { // takes a token apart from the front
public:
    explicit Reader(std::string_view token) : token(token), rest(token) {}
    bool isAtEnd() const { return rest.empty(); }
    bool take(char c) {
        if (!rest.starts_with(c)) return false;
        rest.remove_prefix(1);
        return true;
    }
    char any() {
        if (rest.empty()) mistake(token);
        const char c = rest.front();
        rest.remove_prefix(1);
        return c;
    }
    int oneOf(std::string_view letters) {
        const std::size_t place = letters.find(any());
        if (place == letters.npos || place == 0) mistake(token);
        return static_cast<int>(place);
    }
    int number() {
        int value = 0;
        const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), value);
        if (error != std::errc{}) mistake(token);
        rest.remove_prefix(end - rest.data());
        return value;
    }
    int digit() { return oneOf(" 123456789"); }

private:
    std::string_view token, rest;
};

// Pieces

struct PieceToken {
    LevelEntity entity;
    BonusTypes mergedWith = BonusTypes::NONE;
};

PieceToken readPiece(std::string_view token) {
    Reader reader(token);
    PieceToken piece;
    const auto set = [&](EntityTypes type, int subtype) {
        piece.entity.type = static_cast<int>(type);
        piece.entity.subtype = subtype;
    };
    const char first = reader.any();
    if (first == 'o')
        set(EntityTypes::NONE, 0);
    else if (const std::size_t color = GEMS.find(first); color != GEMS.npos && color > 0)
        set(EntityTypes::GEM, static_cast<int>(color));
    else if (const std::size_t bonus = BONUSES.find(first); bonus != BONUSES.npos && bonus > 0)
        set(EntityTypes::BONUS, static_cast<int>(bonus));
    else if (first == '1' || first == '2')
        set(EntityTypes::INGREDIENT, first - '0');
    else if (first == 'c')
        set(EntityTypes::COOKIE, reader.number());
    else if (first == '+')
        set(EntityTypes::ADDITIONAL_MOVES, reader.number());
    else if (first == 't' || first == 'k')
        set(first == 't' ? EntityTypes::TULIP : EntityTypes::KEY, 1);
    else
        mistake(token);

    if (reader.take('&')) piece.mergedWith = static_cast<BonusTypes>(reader.oneOf(BONUSES));
    if (reader.take('\''))
        while (!reader.isAtEnd()) {
            const auto cover = static_cast<EntityModifierTypes>(reader.oneOf(COVERS));
            piece.entity.modifiers.emplace_back(cover, reader.number());
        }
    if (!reader.isAtEnd()) mistake(token);
    return piece;
}

char mergedLetter(const Entity& entity) { // the other one of two special pieces that were merged
    switch (entity.doubleBonusType) {
    case DoubleBonusTypes::ROCKET_BOMB:
    case DoubleBonusTypes::BOMB_BOMB:
    case DoubleBonusTypes::JET_BOMB:
    case DoubleBonusTypes::RAINBOW_BOMB: return 'B';
    case DoubleBonusTypes::ROCKET_ROCKET:
    case DoubleBonusTypes::JET_ROCKET_H:
    case DoubleBonusTypes::RAINBOW_ROCKET: return 'H';
    case DoubleBonusTypes::JET_ROCKET_V: return 'V';
    case DoubleBonusTypes::JET_JET:
    case DoubleBonusTypes::RAINBOW_JET: return 'G';
    default: return 'R';
    }
}

std::string tokenOf(const Entity& entity) {
    std::string token;
    switch (entity.entityType()) {
    case EntityTypes::GEM: token = entity.subtype ? GEMS.substr(entity.subtype, 1) : "o"; break;
    case EntityTypes::BONUS: token = entity.subtype > 0 ? BONUSES.substr(entity.subtype, 1) : "o"; break;
    case EntityTypes::INGREDIENT: token = std::to_string(entity.subtype); break;
    case EntityTypes::COOKIE: token = "c" + std::to_string(entity.hp()); break;
    case EntityTypes::TULIP: token = "t"; break;
    case EntityTypes::KEY: token = "k"; break;
    case EntityTypes::ADDITIONAL_MOVES: token = "+" + std::to_string(entity.subtype); break;
    case EntityTypes::NONE: token = "o"; break;
    }
    if (entity.doubleBonusType != DoubleBonusTypes::NONE) token += std::string("&") + mergedLetter(entity);
    if (isHaveAnyModifier(entity)) token += "'";
    for (const Modifier& cover : entity.modifiers.all()) token += COVERS[cover.type] + std::to_string(cover.hp);
    return token;
}

// What lies on the cells

constexpr std::string_view WALL_LETTERS = "LRUD"; // by WALL_ORDER

constexpr char letterOf(const ObstacleRules& obstacle) { return obstacle.text.empty() ? 0 : obstacle.text[0]; }
static_assert(std::ranges::none_of(OBSTACLES,
                                   [](const ObstacleRules& one) {
                                       return letterOf(one) && std::ranges::count(OBSTACLES, letterOf(one), letterOf) > 1;
                                   }),
              "each obstacle has a letter of its own");

CellModifierTypes obstacleOf(char letter, std::string_view token) {
    const auto found = std::ranges::find_if(OBSTACLES, [=](const ObstacleRules& it) { return it.text.starts_with(letter); });
    if (found == OBSTACLES.end()) mistake(token);
    return static_cast<CellModifierTypes>(found - OBSTACLES.begin());
}

void readLayer(Reader& reader, std::string_view token, LevelCell& cell, std::map<char, std::vector<LevelCell*>>& portals) {
    const char first = reader.any();
    if (first == 'a') return; // the basket's first cell holds it
    if (first == 'I' || first == 'O') {
        cell.modifiers.emplace_back(CellModifierTypes::PORTAL).portalData =
            PortalAdditionalData{.isInType = first == 'I', .myPosition = {cell.x(), cell.y()}};
        portals[reader.any()].push_back(&cell);
        return;
    }
    Modifier& layer = cell.modifiers.emplace_back(obstacleOf(first, token));
    for (const char part : rulesOf(layer.cellModifierType()).text.substr(1)) switch (part) {
        case '*': layer.color = static_cast<GemColors>(reader.oneOf(GEMS)); break;
        case '#': layer.hp = reader.number(); break;
        case 'x': layer.size.x = reader.digit(); break;
        case 'y': layer.size.y = reader.digit(); break;
        }
    if (layer.size != SimpleVectorInt{}) cell.compositeItem = CompositeItem{.size = layer.size};
}

void readCell(std::string_view token, LevelCell& cell, std::map<char, std::vector<LevelCell*>>& portals) {
    Reader reader(token);
    if (!reader.take('-')) do
            readLayer(reader, token, cell, portals);
        while (reader.take('+'));
    if (reader.take('/'))
        while (!reader.isAtEnd()) {
            const std::size_t side = WALL_LETTERS.find(reader.any());
            if (side == WALL_LETTERS.npos) mistake(token);
            cell.walls.set(WALL_ORDER[side], true);
        }
    if (!reader.isAtEnd()) mistake(token);
}

void pairPortals(const std::map<char, std::vector<LevelCell*>>& portals) {
    for (const auto& [letter, ends] : portals) {
        if (ends.size() != 2) fail(std::string("a portal has an entry and an exit; see ") + letter);
        for (std::size_t i = 0; i < 2; ++i)
            for (Modifier& modifier : ends[i]->modifiers)
                if (modifier.portalData) modifier.portalData->supporterPosition = {ends[1 - i]->x(), ends[1 - i]->y()};
    }
}

class CellPrinter {
public:
    std::string tokenOf(const Cell& cell) {
        std::vector<const Modifier*> layers;
        for (const Modifier& modifier : cell.modifiers.all()) layers.push_back(&modifier);
        std::ranges::sort(layers, {}, [](const Modifier* layer) { return std::pair(layer->sortingOrder, layer); });

        std::string token;
        for (const Modifier* layer : layers) token += (token.empty() ? "" : "+") + layerOf(cell, *layer);
        if (token.empty()) token = "-";
        if (cell.walls.value()) token += "/";
        for (std::size_t side = 0; side < WALL_ORDER.size(); ++side)
            if (cell.getCellWalls(WALL_ORDER[side])) token += WALL_LETTERS[side];
        return token;
    }

private:
    std::string layerOf(const Cell& cell, const Modifier& layer) {
        const CellModifierTypes type = layer.cellModifierType();
        if (type == CellModifierTypes::PORTAL) return portalOf(cell, layer);
        const auto root = cell.compositeRootItemCoord.find(type);
        if (root != cell.compositeRootItemCoord.end() && root->second != cell.positionInModel) return "a";
        const int color = static_cast<int>(layer.color); // a server's level may name any
        std::string token;
        for (const char part : rulesOf(type).text) switch (part) {
            case '*': token += color > 0 && color < std::ssize(GEMS) ? GEMS[color] : '?'; break;
            case '#': token += std::to_string(layer.hp); break;
            case 'x': token += std::to_string(layer.size.x); break;
            case 'y': token += std::to_string(layer.size.y); break;
            default: token += part;
            }
        return token.empty() ? "?" : token;
    }

    std::string portalOf(const Cell& cell, const Modifier& layer) { // letters go by the first end met
        const GridPosition here = cell.positionInModel, there = layer.portalData->supporterPosition;
        const auto [pair, isNew] = letters.try_emplace(std::min(here, there), static_cast<char>('a' + letters.size()));
        return std::string(layer.portalData->isInType ? "I" : "O") + pair->second;
    }

    std::map<GridPosition, char> letters;
};

Blocks tokensOf(const LevelModel& model) {
    Blocks tokens;
    CellPrinter printer;
    for (int row = 0; row < model.levelSize.y; ++row) {
        auto& pieces = tokens.pieces.emplace_back();
        auto& cells = tokens.cells.emplace_back();
        for (int column = 0; column < model.levelSize.x; ++column) {
            const Cell* cell = model.getCell(column, row);
            pieces.push_back(!cell ? "_" : cell->entity ? tokenOf(*cell->entity) : ".");
            cells.push_back(!cell ? "_" : printer.tokenOf(*cell));
        }
    }
    return tokens;
}

std::string print(const Rows& rows) {
    std::vector<std::size_t> widths(rows.empty() ? 0 : rows[0].size());
    for (const auto& row : rows)
        for (std::size_t i = 0; i < row.size(); ++i) widths[i] = std::max(widths[i], row[i].size());
    std::string text;
    for (const auto& row : rows) {
        for (std::size_t i = 0; i < row.size(); ++i) {
            text += row[i];
            if (i + 1 < row.size()) text.append(widths[i] + 1 - row[i].size(), ' ');
        }
        text += '\n';
    }
    return text;
}

bool isNothingThere(const Rows& cells) {
    return std::ranges::all_of(
        cells, [](auto& row) { return std::ranges::all_of(row, [](auto& token) { return token == "-" || token == "_"; }); });
}

std::string print(const Blocks& blocks) {
    return print(blocks.pieces) + (isNothingThere(blocks.cells) ? "" : "\n" + print(blocks.cells));
}

bool fits(const Rows& expected, const Rows& actual) {
    return std::ranges::equal(expected, actual, [](auto& row, auto& actualRow) {
        return std::ranges::equal(row, actualRow,
                                  [](auto& token, auto& actualToken) { return token == "?" || token == actualToken; });
    });
}

LevelVO readLevel(std::string_view text, std::vector<std::pair<GridPosition, PieceToken>>& merged) {
    const Blocks blocks = split(text);
    const int columns = static_cast<int>(blocks.pieces[0].size()), rows = static_cast<int>(blocks.pieces.size());
    LevelVO level;
    level.levelSize = GridPosition{columns, rows};
    level.levelTargets = {{.type = static_cast<int>(Target::Types::COLLECT),
                           .subtype = static_cast<int>(Target::CollectTypes::RED_GEM),
                           .limit = UNREACHABLE_LIMIT}};
    auto& cells = level.gameField.emplace();
    cells.reserve(static_cast<std::size_t>(columns) * rows); // portals are held by their address
    std::map<char, std::vector<LevelCell*>> portals;
    for (int x = 0; x < columns; ++x)
        for (int y = 0; y < rows; ++y) {
            const std::string& piece = blocks.pieces[y][x];
            if (piece == "_") continue;
            LevelCell& cell = cells.emplace_back();
            cell.position = {x, y};
            if (!blocks.cells.empty()) readCell(blocks.cells[y][x], cell, portals);
            if (piece == ".") continue;
            PieceToken read = readPiece(piece);
            cell.entity = read.entity;
            if (read.mergedWith != BonusTypes::NONE) merged.emplace_back(cell.position, std::move(read));
        }
    pairPortals(portals);
    return level;
}

}

LevelVO readLevelText(std::string_view text) {
    std::vector<std::pair<GridPosition, PieceToken>> merged;
    LevelVO level = readLevel(text, merged);
    if (!merged.empty()) fail("no level begins with merged pieces");
    return level;
}

void readBoardText(LevelModel& model, std::string_view text) {
    std::vector<std::pair<GridPosition, PieceToken>> merged;
    const LevelVO level = readLevel(text, merged);
    model.destroyModel();
    buildBoard(model, level);
    for (const LevelCell& record : *level.gameField) // a level's pies are whole
        for (const Modifier& modifier : record.modifiers)
            if (modifier.cellModifierType() == CellModifierTypes::PIE)
                model.getCell(record.position)->modifiers.find(modifier.type)->cutPie(modifier.hp);
    for (const auto& [position, piece] : merged) {
        Entity& entity = *model.getCell(position)->entity;
        entity.setDoubleBonusType(entity.bonusType(), piece.mergedWith);
    }
}

std::string printBoard(const LevelModel& model) { return print(tokensOf(model)); }

std::string compareBoard(const LevelModel& model, std::string_view expected) {
    const Blocks wanted = split(expected), actual = tokensOf(model);
    const bool areCellsAlike = wanted.cells.empty() ? isNothingThere(actual.cells) : fits(wanted.cells, actual.cells);
    if (fits(wanted.pieces, actual.pieces) && areCellsAlike) return {};
    return "expected\n" + print(wanted) + "but the board is\n" + print(actual);
}
