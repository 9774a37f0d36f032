/*
 * Builds the JSON text of a level by joining strings. printLevel writes the document field by
 * field in a fixed order and hands each target and each cell to a function that gathers one JSON
 * object on one line with Members. printLevelFile then puts such a document, unaltered, into an
 * envelope with level, version and timestamp. The document depends on the level alone, so equal
 * levels give equal text, and main.cpp needs that when it compares digests.
 */
#include "level_maker/level_text.h"

#include <sstream>

namespace {

// Writes members as a person does: one after the other, and only what isn't as usual.
class Members {
public:
    explicit Members(std::string_view opening = "{") : text(opening) {}
    // The cast lets enums and small integers come out as numbers. With usual 1, a value of 3 gives
    // "hp": 3 and a value of 1 leaves no trace. Both arguments must have one type, or T can't be
    // deduced.
    template <class T> void add(std::string_view name, const T& value, const T& usual) {
        if (value != usual) raw(name, std::to_string(static_cast<int>(value)));
    }
    // The value goes in as it is, so it has to be JSON already.
    void raw(std::string_view name, const std::string& value) {
        text += (isFirst ? "\"" : ", \"") + std::string(name) + "\": " + value;
        isFirst = false;
    }
    // Gives the text away, so it can be called only on an object that is done with, hence
    // std::move at the callers. Without members the result is "{}".
    std::string end() && { return std::move(text) + "}"; }

private:
    std::string text;
    bool isFirst = true;
};

template <class T, class F> std::string list(const T& items, F print) {
    std::string text;
    // An empty text means that nothing was printed yet. This works because print returns at least
    // "{}".
    for (const auto& item : items) text += (text.empty() ? "" : ", ") + print(item);
    return "[" + text + "]";
}
std::string pair(SimpleVectorInt at) { return "{\"x\": " + std::to_string(at.x) + ", \"y\": " + std::to_string(at.y) + "}"; }

std::string print(const Modifier& modifier) {
    Members members;
    members.add("type", modifier.type, 0);
    members.add("hp", modifier.hp, 1);
    // A pair of numbers can't go through add, so the comparison with the usual value stands here.
    if (modifier.size != SimpleVectorInt{}) members.raw("size", pair(modifier.size));
    members.add("color", modifier.color, GemColors::NONE);
    if (!modifier.bottleDrops.empty())
        members.raw("bottleDrops", list(modifier.bottleDrops, [](const BottleDrop& drop) {
                        Members one;
                        one.add("dropIndex", drop.dropIndex, -1);
                        one.add("bonusType", drop.bonusType, BonusTypes::NONE);
                        return std::move(one).end();
                    }));
    // Once there is portal data, its three members are all written, zeros too.
    if (modifier.portalData) {
        Members portal;
        portal.raw("isInType", modifier.portalData->isInType ? "1" : "0");
        portal.raw("supporterPosition", pair(modifier.portalData->supporterPosition));
        portal.raw("myPosition", pair(modifier.portalData->myPosition));
        members.raw("portalData", std::move(portal).end());
    }
    return std::move(members).end();
}

std::string print(const LevelCell& cell) {
    // list can't choose between overloads by name, so this picks one. The :: is needed because the
    // plain name would mean the lambda itself.
    const auto print = [](const Modifier& modifier) { return ::print(modifier); };
    Members members;
    members.raw("position", "[" + std::to_string(cell.x()) + ", " + std::to_string(cell.y()) + "]");
    members.add("walls", cell.walls.value(), std::uint8_t{});
    if (!cell.modifiers.empty()) members.raw("modifiers", list(cell.modifiers, print));
    if (cell.compositeItem) members.raw("compositeItem", "{\"size\": " + pair(cell.compositeItem->size) + "}");
    if (cell.entity) {
        Members piece;
        // Here type 0 is written and -1 left out, other than for modifiers, where 0 is left out.
        piece.add("type", cell.entity->type, -1);
        piece.add("subtype", cell.entity->subtype, 0);
        if (!cell.entity->modifiers.empty()) piece.raw("modifiers", list(cell.entity->modifiers, print));
        members.raw("entity", std::move(piece).end());
    }
    return std::move(members).end();
}

}

std::string printLevelFile(const LevelVersionContainerVO& id, const std::string& document) {
    std::ostringstream file;
    file << "{ \"level\": " << id.level << ", \"version\": " << id.version << ", \"timestamp\": " << id.timestamp
         << ", \"data\": " << document << "}\n";
    return file.str();
}

std::string printLevel(const LevelVO& level) {
    std::ostringstream file;
    // Each line may end with a comma because levelTargets and gameField follow in any case.
    const auto figure = [&](std::string_view name, int value, int usual) {
        if (value != usual) file << "  \"" << name << "\": " << value << ",\n";
    };
    file << "{\n";
    // levelSize, levelTargets and gameField are dereferenced untested, so the level must have
    // them.
    file << "  \"levelSize\": [" << level.levelSize->x << ", " << level.levelSize->y << "],\n";
    figure("countOfMoves", level.countOfMoves, -1);
    figure("colorLimit", level.colorLimit, -1);
    figure("levelComplexity", static_cast<int>(level.levelComplexity), -1);
    figure("countCookies", level.countCookies, 0);
    figure("cookieStartLives", level.cookieStartLives, 0);
    figure("countIce", level.countIce, 0);
    figure("countDoubleIce", level.countDoubleIce, 0);
    // One unusual value brings all three.
    if (level.rtba != LevelRtbaConfig{})
        file << "  \"rtba\": {\"loseRtba\": " << level.rtba.loseRtba << ", \"loseAtt\": " << level.rtba.loseAtt
             << ", \"extraB\": " << level.rtba.extraB << "},\n";
    const auto lines = [&](std::string_view name, const auto& items, auto print) {
        file << "  \"" << name << "\": [";
        const char* between = "\n    ";
        // The exchange gives the first item a bare line break and each later one a comma before
        // it.
        for (const auto& item : items) file << std::exchange(between, ",\n    ") << print(item);
        file << "\n  ]";
    };
    lines("levelTargets", *level.levelTargets, [](const RawTarget& target) {
        Members members;
        members.add("type", target.type, 0);
        members.add("subtype", target.subtype, 0);
        members.add("limit", target.limit, 0);
        members.add("posibleLevelCount", target.posibleLevelCount, 0);
        return std::move(members).end();
    });
    file << ",\n";
    lines("gameField", *level.gameField, [](const LevelCell& cell) { return print(cell); });
    // The last line break is left to printLevelFile, which sets it after its own closing brace.
    file << "\n}";
    return file.str();
}
