#include "board/refill/color_choose_helper.h"

#include "engine/services.h"

#include <algorithm>

namespace {
constexpr std::initializer_list<std::initializer_list<GridPosition>> NEIGHBOURS_IN_MATCHES{
    {{-2, 0}, {-1, 0}},           {{-1, 0}, {1, 0}},          {{1, 0}, {2, 0}},
    {{0, -2}, {0, -1}},           {{0, -1}, {0, 1}},          {{0, 1}, {0, 2}},
    {{-1, 0}, {0, -1}, {-1, -1}}, {{1, 0}, {0, -1}, {1, -1}}, {{-1, 0}, {0, 1}, {-1, 1}},
    {{1, 0}, {0, 1}, {1, 1}}};
}

GemColors ColorChooseHelper::getPossibleColorByNoCombinationCheck(const LevelModel& model, GridPosition position) {
    std::vector<GemColors> colors;
    for (int number = 1; number <= model.colorLimit; ++number) {
        const auto color = static_cast<GemColors>(number);
        const auto hasColor = [&](GridPosition offset) {
            const Cell* cell = model.getCell(position + offset);
            return isContainGem(cell) && (cell->entity->gemColor() == color || cell->entity->gemColor() == GemColors::MULTICOLOR);
        };
        if (std::ranges::none_of(NEIGHBOURS_IN_MATCHES, [&](auto& match) { return std::ranges::all_of(match, hasColor); }))
            colors.push_back(color);
    }
    return colors.empty() ? GemColors::NONE : colors[engine().random.whole(0, static_cast<int>(colors.size()))];
}
