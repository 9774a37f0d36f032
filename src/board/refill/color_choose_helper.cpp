/*
 * Picks a colour for one place by ruling out colours according to the gems around it, without
 * changing the board. The pattern tables say where to look, and Exclusions keeps the worst reason
 * found for each colour. Possible moves are entered first, lines that match at once then overwrite
 * them, and complete squares are raised from move to square last. A colour is drawn at random from
 * the least harmful group that has one.
 */
#include "board/refill/color_choose_helper.h"

#include "engine/services.h"
#include "engine/text.h"

#include <algorithm>

namespace {

// The anchor is an offset from the place, the others are offsets from the anchor. The first pair,
// {-2, 0} with {-1, 0}, looks at x - 2 and x - 3: a gem of their colour at x would complete the
// line by moving to x - 1.
struct Rule { // a gem beside the place, and others that make a group with it; these are seen from that gem
    GridPosition anchor;
    std::initializer_list<GridPosition> others;
};

// clang-format off
// Two of a colour: a third one here would make a line, or a line one swap away.
constexpr Rule PAIRS[] = {
    {{-2, 0}, {{-1, 0}}},
    {{0, 2}, {{0, 1}}},
    {{2, 0}, {{1, 0}}},
    {{0, -2}, {{0, -1}}},
    {{-1, -1}, {{0, 2}, {-1, 1}, {-1, 0}, {0, -1}, {1, -1}, {2, 0}}},
    {{-1, 1}, {{2, 0}, {1, 1}, {0, 1}, {-1, 0}, {-1, -1}}},
    {{1, 1}, {{-1, 1}, {0, 1}, {1, 0}, {1, -1}, {0, -2}}},
    {{1, -1}, {{-1, -1}, {0, -1}, {1, 0}, {1, 1}}},
    {{-1, 0}, {{-1, 0}, {-1, -1}, {-1, 1}, {-2, 0}, {2, 0}, {2, 1}, {2, -1}, {3, 0}}},
    {{0, 1}, {{0, 1}, {0, 2}, {-1, 1}, {1, 1}, {0, -2}, {-1, -2}, {1, -2}, {0, -3}}},
    {{1, 0}, {{1, 0}, {1, -1}, {1, 1}, {2, 0}, {-2, 0}, {-2, 1}, {-2, -1}, {-3, 0}}},
    {{0, -1}, {{0, -1}, {0, -2}, {-1, -1}, {1, -1}, {0, 2}, {-1, 2}, {1, 2}, {0, 3}}},
};
// Three of a colour: a fourth one here would make a square.
constexpr Rule SQUARES[] = {
    {{-1, 0}, {{0, 1}, {1, 1}}},
    {{0, 1}, {{1, 0}, {1, -1}}},
    {{1, 0}, {{0, -1}, {-1, -1}}},
    {{0, -1}, {{-1, 0}, {-1, 1}}},
};
// The six lines of three through the place.
constexpr Rule LINES[] = {
    {{-1, 0}, {{-1, 0}, {2, 0}}},
    {{0, 1}, {{0, 1}}},
    {{1, 0}, {{1, 0}}},
    {{0, -1}, {{0, -1}, {0, 2}}},
};
// clang-format on

constexpr GemColors BLOCKER = GemColors::MAX; // stands for whatever can't be part of a group

// One reason for each colour, with the enum's own value as index, so the array needs MAX + 1
// entries. The reasons run from harmless to worst.
struct Exclusions {
    enum Reason { NONE, MOVE, SQUARE, MATCH };
    std::array<Reason, static_cast<std::size_t>(GemColors::MAX) + 1> reasons{};

    Reason& operator[](GemColors color) { return reasons[static_cast<std::size_t>(color)]; }
    int count() const { return static_cast<int>(reasons.size() - std::ranges::count(reasons, NONE)); }
};

GemColors colorOfGem(const Cell* cell) { return isContainGem(cell) ? cell->entity->gemColor() : GemColors::NONE; }

GemColors valueOf(const Cell& cell) {
    // An empty cell is a blocker only if a modifier closes it; otherwise its value is NONE, as a
    // gem may still come there.
    if (!cell.entity) return isBlockByCellModifier(cell) ? BLOCKER : GemColors::NONE;
    const Entity& entity = *cell.entity;
    const bool isBlocker =
        isBonus(entity) || isCookie(entity) || isTulip(entity) || isAdditionalMovesBonus(entity) || isIngredient(entity);
    return isBlocker ? BLOCKER : entity.gemColor();
}

GemColors findPair(const LevelModel& model, GridPosition anchor, GemColors color, const Rule& rule) {
    // One partner is enough, and the first that fits ends the search. A multicoloured partner
    // takes the anchor's colour; a multicoloured anchor takes that of the first coloured gem, so
    // with a gem of colour 3 it rules out 3.
    for (const GridPosition offset : rule.others) {
        const Cell* cell = model.getCell(anchor + offset);
        if (!isContainGem(cell)) continue;
        const GemColors other = cell->entity->gemColor();
        if (other == color || other == GemColors::MULTICOLOR) return color;
        if (color == GemColors::MULTICOLOR) return other;
    }
    return GemColors::NONE;
}

// Gaps and holes leave the square open: what will come there isn't known yet.
GemColors findSquare(const LevelModel& model, GridPosition anchor, GemColors color, const Rule& rule) {
    // The colour the square is bound to. It stays open while only multicoloured gems have been
    // seen, and the first cell with a value then sets it.
    std::optional<GemColors> only;
    if (color != GemColors::MULTICOLOR) only = color;
    for (const GridPosition offset : rule.others) {
        const Cell* cell = model.getCell(anchor + offset);
        // Passed over before valueOf is asked, which would call a tulip a blocker and so rule the
        // square out.
        if (!cell || (cell->entity && isTulip(*cell->entity))) continue;
        const GemColors value = valueOf(*cell);
        // A multicoloured gem fits in any square. A gem without a colour isn't passed over like a
        // gap: it goes on to the comparison and breaks the square.
        if (value == GemColors::MULTICOLOR || (value == GemColors::NONE && !isContainGem(cell))) continue;
        // With an anchor of colour 2, another 2 and a gap give 2, while another 2 and a cookie
        // give NONE.
        if (only && value != *only) return GemColors::NONE;
        only = value;
    }
    return only.value_or(GemColors::NONE);
}

template <class Find>
void excludeMoves(const LevelModel& model, GridPosition position, std::span<const Rule> rules, Find find,
                  Exclusions& exclusions) {
    for (const Rule& rule : rules) {
        const GridPosition anchor = position + rule.anchor;
        const GemColors color = colorOfGem(model.getCell(anchor));
        // With a coloured anchor a rule can only name that same colour, so once it is ruled out
        // there is nothing more to learn.
        if (color == GemColors::NONE || exclusions[color] != Exclusions::NONE) continue;
        const GemColors found = find(model, anchor, color, rule);
        if (found != GemColors::NONE && exclusions[found] == Exclusions::NONE) exclusions[found] = Exclusions::MOVE;
    }
}

void excludeMatches(const LevelModel& model, GridPosition position, Exclusions& exclusions) {
    // Here both cells must already hold something that matches, so gaps and blockers end the test.
    // Colour 4 beside a multicoloured gem, in either order, rules out 4; colours 4 and 5 rule out
    // nothing. MATCH replaces a MOVE entered before.
    for (const Rule& rule : LINES) {
        const Cell* near = model.getCell(position + rule.anchor);
        if (!near) continue;
        for (const GridPosition offset : rule.others) {
            const Cell* far = model.getCell(position + rule.anchor + offset);
            if (!far) continue;
            const GemColors first = valueOf(*near), second = valueOf(*far);
            if (first == GemColors::NONE || second == GemColors::NONE || first == BLOCKER || second == BLOCKER) continue;
            const GemColors color = first == GemColors::MULTICOLOR ? second : first;
            if (color != GemColors::MULTICOLOR && (second == color || second == GemColors::MULTICOLOR))
                exclusions[color] = Exclusions::MATCH;
        }
    }
}

// Found among the moves, but a square that is complete matches at once.
void separateSquares(const LevelModel& model, GridPosition position, Exclusions& exclusions) {
    for (const Rule& rule : SQUARES) {
        const GridPosition anchor = position + rule.anchor;
        for (int color = 1; color <= model.colorLimit; ++color) {
            const auto fits = [&](GridPosition at) {
                const GemColors other = colorOfGem(model.getCell(at));
                return other == static_cast<GemColors>(color) || other == GemColors::MULTICOLOR;
            };
            Exclusions::Reason& reason = exclusions[static_cast<GemColors>(color)];
            // Only a MOVE is raised, so a colour that also completes a line stays a MATCH. Unlike
            // in findSquare, gaps don't fit here: all three cells must hold gems of the colour or
            // multicoloured ones.
            if (reason == Exclusions::MOVE && fits(anchor) &&
                std::ranges::all_of(rule.others, [&](GridPosition offset) { return fits(anchor + offset); }))
                reason = Exclusions::SQUARE;
        }
    }
}

// With five colours, of which 1 and 3 are marked MOVE and 4 MATCH, the reason NONE draws from 2
// and 5. The limit of colours must not exceed MAX, the size of the array. NONE comes back when no
// colour has the reason.
GemColors chooseAmong(const LevelModel& model, Exclusions& exclusions, Exclusions::Reason reason) {
    std::array<GemColors, static_cast<std::size_t>(GemColors::MAX)> colors;
    int count = 0;
    for (int color = 1; color <= model.colorLimit; ++color)
        if (exclusions[static_cast<GemColors>(color)] == reason) colors[count++] = static_cast<GemColors>(color);
    return count == 0 ? GemColors::NONE : colors[engine().random.whole(0, count)];
}

}

ColorChooseHelper::Choice ColorChooseHelper::choose(const LevelModel& model, GridPosition position) {
    Exclusions exclusions;
    excludeMoves(model, position, PAIRS, findPair, exclusions);
    excludeMoves(model, position, SQUARES, findSquare, exclusions);

    Choice choice;
    choice.isEveryColorExcluded = exclusions.count() == model.colorLimit;
    if (choice.isEveryColorExcluded)
        engine().log.warning(concat("<b><color=magenta>[Possible Color Warning] All colors excluded at position</color></b> (",
                                    position.x, ", ", position.y, ")"));

    // Has to follow the moves, because excludeMoves enters a colour only where no reason stands
    // yet, and has to come before the squares, which must not touch a MATCH.
    excludeMatches(model, position, exclusions);
    separateSquares(model, position, exclusions);
    // MATCH is left out on purpose: if every colour would complete a line, the choice keeps NONE
    // and the caller has to deal with it.
    for (const Exclusions::Reason leastHarm : {Exclusions::NONE, Exclusions::MOVE, Exclusions::SQUARE})
        if (choice.color == GemColors::NONE) choice.color = chooseAmong(model, exclusions, leastHarm);
    return choice;
}

GemColors ColorChooseHelper::getPossibleColorByNoCombinationCheck(const LevelModel& model, GridPosition position) {
    const GemColors color = choose(model, position).color;
    return color == GemColors::NONE ? anyColor(model) : color;
}

GemColors ColorChooseHelper::anyColor(const LevelModel& model) {
    // The upper bound of the draw is exclusive, hence the + 1: with a limit of 5 it gives 1 to 5.
    return static_cast<GemColors>(engine().random.whole(1, model.colorLimit + 1));
}
