/*
 * Finds the border of a group of cells as a closed line of grid corners, then rounds its bends.
 * buildOutlinePath gives points one unit apart, and smoothOutlinePath relies on that to recognise
 * straight stretches. Neither repeats the first point at the end.
 */
#include "board/view/outline_path.h"

#include <algorithm>

namespace {

constexpr int POINTS_OF_A_CORNER = 7;

struct Edge { // of a cell, with the cell on its left
    GridPosition from, to;
    bool operator==(const Edge&) const = default;
};

// Where cells touch, their edges run against each other and both go.
std::vector<Edge> outerEdgesOf(std::span<const GridPosition> cells) {
    // For cells (0, 0) and (1, 0) the shared side cancels out and 6 of 8 edges remain. The cells
    // must differ, as a repeated one can bring an inner edge back.
    std::vector<Edge> edges;
    for (const GridPosition topLeft : cells) {
        const GridPosition bottomLeft = topLeft + GridPosition{0, 1}, bottomRight = topLeft + GridPosition{1, 1},
                           topRight = topLeft + GridPosition{1, 0};
        for (const Edge edge :
             {Edge{bottomLeft, bottomRight}, {bottomRight, topRight}, {topRight, topLeft}, {topLeft, bottomLeft}})
            if (!std::erase(edges, Edge{edge.to, edge.from})) edges.push_back(edge);
    }
    return edges;
}

}

std::vector<Vec2> buildOutlinePath(std::span<const GridPosition> cells) {
    std::vector<Edge> edges = outerEdgesOf(cells);
    std::vector<Vec2> path;
    if (edges.empty()) return path;
    const GridPosition start = edges.front().from;
    GridPosition corner = start;
    do {
        // Cells have their centres on whole numbers, so their corners lie half a unit off.
        path.push_back({static_cast<float>(corner.x) - 0.5f, static_cast<float>(corner.y) - 0.5f});
        // The walk goes against the edges, from end to start. It follows the loop of the first
        // edge alone, so a separate group or an inner hole gets no outline.
        const auto edge = std::ranges::find(edges, corner, &Edge::to);
        corner = edge->from;
        edges.erase(edge);
    } while (corner != start);
    return path;
}

std::vector<Vec2> smoothOutlinePath(std::span<const Vec2> path, float smooth) {
    std::vector<Vec2> smoothed;
    for (std::size_t i = 0; i < path.size(); ++i) {
        const Vec2 corner = path[i], previous = path[(i + path.size() - 1) % path.size()], next = path[(i + 1) % path.size()];
        // A corner midway between its neighbours lies on a straight line and needs no point.
        if (previous + next == corner * 2) continue;
        const Vec2 begin = mix(corner, previous, smooth), end = mix(corner, next, smooth);
        for (int point = 0; point < POINTS_OF_A_CORNER; ++point) {
            const float share = static_cast<float>(point) / (POINTS_OF_A_CORNER - 1);
            // This is a quadratic curve that the corner pulls on. With corner (0, 0), neighbours
            // (0, 1) and (1, 0) and smooth 0.2, it runs from (0, 0.2) through (0.05, 0.05) to
            // (0.2, 0).
            smoothed.push_back(mix(mix(begin, corner, share), mix(corner, end, share), share));
        }
    }
    return smoothed;
}
