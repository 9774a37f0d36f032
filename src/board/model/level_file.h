// The level file: a container with the level's number and version around the level document. Plain records;
// reading one never changes it, and play works on copies.
#pragma once

#include "board/model/level_rtba_config.h"
#include "board/model/modifier.h"
#include "engine/json.h"

#include <memory>
#include <string>

// How level files write two kinds of values.
struct FloatToIntConverter { // any number, or a text that is one, cut toward zero; 0 for everything else
    static void read(const JsonValue& from, int& into);
    static void write(JsonWriter& to, int value) { to.number(static_cast<std::int64_t>(value)); }
};
struct BoolToIntConverter { // 1 and 0
    static void read(const JsonValue& from, bool& into);
    static void write(JsonWriter& to, bool value) { to.number(static_cast<std::int64_t>(value)); }
};

template <class J> void SimpleVectorInt::json(J& j) { j("x", x, FloatToIntConverter{}), j("y", y, FloatToIntConverter{}); }
template <class J> void PortalAdditionalData::json(J& j) {
    j("isInType", isInType, BoolToIntConverter{});
    j("supporterPosition", supporterPosition), j("myPosition", myPosition);
}
template <class J> void Modifier::json(J& j) {
    j("type", type), j("hp", hp), j("size", size), j("color", color);
    j("bottleDrops", bottleDrops, OMIT_EMPTY), j("portalData", portalData, OMIT_EMPTY);
}

struct RawTarget {
    int type = 0, subtype = 0, limit = 0;
    int posibleLevelCount = 0; // ingredients that may stand on the board at once
    template <class J> void json(J& j) {
        j("type", type), j("subtype", subtype), j("limit", limit), j("posibleLevelCount", posibleLevelCount);
    }
};

struct LevelEntity {
    int type = 0, subtype = 0;
    std::vector<Modifier> modifiers;
    EntityTypes entityType() const { return static_cast<EntityTypes>(type); }
    template <class J> void json(J& j) { j("type", type), j("subtype", subtype), j("modifiers", modifiers, OMIT_EMPTY); }
};

constexpr std::array<GridPosition, 4> BASKET_CELLS{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}}; // seen from the one that holds it

struct CompositeItem { // the area that a statue target counts
    int type = 0, subtype = 0;
    SimpleVectorInt size;
    template <class J> void json(J& j) { j("type", type), j("subtype", subtype), j("size", size); }
};

struct WallsConverter { // one byte; in older files each side by its name, true or false
    static void read(const JsonValue& from, Walls& into);
    static void readSides(const JsonValue& from, Walls& into);
    static void write(JsonWriter& to, Walls value) { to.number(static_cast<std::int64_t>(value.value())); }
};

struct LevelCell {
    GridPosition position;
    Walls walls;
    std::vector<Modifier> modifiers;
    std::optional<CompositeItem> compositeItem;
    std::optional<LevelEntity> entity;
    int x() const { return position.x; }
    int y() const { return position.y; }
    template <class J> void json(J& j) {
        j("position", position), j("walls", walls, WallsConverter{}), j("modifiers", modifiers, OMIT_EMPTY);
        j("compositeItem", compositeItem, OMIT_EMPTY), j("entity", entity, OMIT_EMPTY);
        j.onlyRead("cellWalls", [this](const JsonValue& sides) { WallsConverter::readSides(sides, walls); });
    }
};

enum class LevelComplexity { EASY, NORMAL, HARD, TOO_HARD };

struct LevelVO {
    std::optional<GridPosition> levelSize; // columns, rows
    int countOfMoves = 30, colorLimit = 5;
    int countMultyColor = 0;                                                      // level files have it, play doesn't
    int countCookies = 0, cookieStartLives = 0, countIce = 0, countDoubleIce = 0; // 0: never
    std::optional<std::vector<RawTarget>> levelTargets;
    std::optional<std::vector<LevelCell>> gameField; // a position without a record is a hole
    LevelComplexity levelComplexity = LevelComplexity::EASY;
    LevelRtbaConfig rtba;
    template <class J> void json(J& j) {
        j("levelSize", levelSize), j("countOfMoves", countOfMoves), j("colorLimit", colorLimit);
        j("countMultyColor", countMultyColor), j("countCookies", countCookies), j("cookieStartLives", cookieStartLives);
        j("countIce", countIce), j("countDoubleIce", countDoubleIce);
        j("levelTargets", levelTargets), j("gameField", gameField), j("levelComplexity", levelComplexity), j("rtba", rtba);
    }
};

struct LevelVersionContainerVO {
    int level = 0, version = 0, timestamp = 0;
    template <class J> void json(J& j) { j("level", level), j("version", version), j("timestamp", timestamp); }
};

struct LevelContainerVO : LevelVersionContainerVO {
    RawJson rawData;                       // the document as it came, written back unchanged
    std::shared_ptr<LevelVO> data() const; // parsed anew at every call; none when it can't be read
    void setData(const LevelVO& level);
    template <class J> void json(J& j) { j("data", rawData), LevelVersionContainerVO::json(j); }
};

// One sentence for everything that would break play, with the record and the reason. Empty: the level can be played.
// Makers also hear of what is written oddly, which a server's levels may well be.
enum class LevelCheckFor { PLAY, MAKERS };
std::vector<std::string> checkLevel(const LevelVO& level, LevelCheckFor reader = LevelCheckFor::PLAY);
