// Up to five places relative to another, in a fixed order.
#pragma once

#include "board/model/types.h"

#include <algorithm>
#include <array>
#include <initializer_list>

// The places are stored inline, without heap use, so a table of shapes can be a compile-time
// constant.
class Offsets {
public:
    // At most five fit; the copy checks no bounds.
    constexpr Offsets(std::initializer_list<GridPosition> offsets) : count(static_cast<int>(offsets.size())) {
        std::ranges::copy(offsets, places.begin());
    }
    constexpr const GridPosition* begin() const { return places.data(); }
    // Stops after count, so a loop does not see the unused zero places.
    constexpr const GridPosition* end() const { return places.data() + count; }
    constexpr int size() const { return count; }
    constexpr GridPosition operator[](int index) const { return places[index]; }

private:
    std::array<GridPosition, 5> places{};
    int count;
};
