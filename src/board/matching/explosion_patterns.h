// Which cells the blast of a special piece reaches. Damage, locks and effects are up to the piece.
#pragma once

#include "board/model/level_model.h"

#include <variant>
#include <vector>

// What a pattern may be told: a rocket whether its line is vertical, a rainbow its colour.
using PatternParameter = std::variant<std::monostate, bool, GemColors>;

class IExplosionPattern {
public:
    virtual ~IExplosionPattern() = default;
    virtual std::vector<Cell*> getExplodeAreaByPattern(Cell& cellForExplosion, PatternParameter parameter = {}) const = 0;
    // The fixed shape, whether or not there are cells; nothing for lines and colours.
    virtual std::vector<GridPosition> getPatternCoords(const Cell& cellWithBonus) const;
};

struct PatternsOfExplosions { // none for what is no special piece
    static const IExplosionPattern* getExplodePatternByType(const Cell& cell);
    static const IExplosionPattern* getSimpleExplodePatternByType(BonusTypes bonusType);
};
