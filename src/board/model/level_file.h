// The level file: a container with the level's number and version around the level document. Plain records;
// reading one never changes it, and play works on copies.
#pragma once

#include "board/model/modifier.h"
#include "engine/json.h"

#include <memory>
#include <string>

struct LevelRtbaConfig { // help for players who lost: per loss up to loseAtt of them, then per further loss
    int loseRtba = 6, loseAtt = 1, extraB = 11;
    template <class J> void json(J& j);
};

struct RawTarget {
    int type = 0, subtype = 0, limit = 0;
    int posibleLevelCount = 0; // ingredients that the level may bring in
    template <class J> void json(J& j);
};

struct LevelEntity {
    int type = 0, subtype = 0;
    std::vector<Modifier> modifiers;
    EntityTypes entityType() const { return static_cast<EntityTypes>(type); }
    template <class J> void json(J& j);
};

struct CompositeItem { // the area that a statue target counts
    int type = 0, subtype = 0;
    SimpleVectorInt size;
    template <class J> void json(J& j);
};

struct LevelCell {
    GridPosition position;
    Walls walls;
    std::vector<Modifier> modifiers;
    std::optional<CompositeItem> compositeItem;
    std::optional<LevelEntity> entity;
    int x() const { return position.x; }
    int y() const { return position.y; }
    bool isContainBasket() const;
    template <class J> void json(J& j);
};

enum class LevelComplexity { EASY, NORMAL, HARD, TOO_HARD };

struct LevelVO {
    std::optional<GridPosition> levelSize; // columns, rows
    int countOfMoves = 30, colorLimit = 5;
    int countMultyColor = 0, countCookies = 0, cookieStartLives = 0, countIce = 0, countDoubleIce = 0; // 0: never
    std::optional<std::vector<RawTarget>> levelTargets;
    std::optional<std::vector<LevelCell>> gameField; // a position without a record is a hole
    LevelComplexity levelComplexity = LevelComplexity::EASY;
    LevelRtbaConfig rtba;
    template <class J> void json(J& j);
};

struct LevelVersionContainerVO {
    int level = 0, version = 0, timestamp = 0;
    template <class J> void json(J& j) { j("level", level), j("version", version), j("timestamp", timestamp); }
};

struct LevelContainerVO : LevelVersionContainerVO {
    RawJson rawData;                       // the document as it came, written back unchanged
    std::shared_ptr<LevelVO> data() const; // parsed anew at every call; none when it can't be read
    void setData(LevelVO& level);
    template <class J> void json(J& j) { j("data", rawData), LevelVersionContainerVO::json(j); }
};

// One sentence for everything that would break play: level, record and reason. Empty: the level can be played.
std::vector<std::string> checkLevel(const LevelVO& level);
