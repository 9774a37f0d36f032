#include "outline.h"

#include "pages.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {
constexpr float SOFT = .5f;  // pixels to both sides of the rim
constexpr float CLOSE = 2.f; // pixels from one point of it to the next: more of them make no difference

struct Corner {
    Vec2 in; // the quad, in shares of its sides
    float strength;
};
struct Polygon {
    std::array<Corner, 8> corners; // four, and one more for each side of the quad that cuts it
    std::size_t count = 0;
    void add(const Corner& corner) { corners[count++] = corner; }
};

template <class Distance> Polygon keep(const Polygon& all, Distance distance) { // where it is not negative
    Polygon kept;
    for (std::size_t i = 0; i < all.count; ++i) {
        const Corner &a = all.corners[i], &b = all.corners[(i + 1) % all.count];
        const float from = distance(a.in), to = distance(b.in);
        if (from >= 0) kept.add(a);
        if ((from >= 0) == (to >= 0)) continue;
        const float share = from / (from - to);
        kept.add({mix(a.in, b.in, share), mix(a.strength, b.strength, share)});
    }
    return kept;
}

bool isInside(const Corner& corner) { return std::min(corner.in.x, corner.in.y) >= 0 && std::max(corner.in.x, corner.in.y) <= 1; }

Polygon within(const Polygon& part) { // the quad; most parts are
    if (std::all_of(part.corners.begin(), part.corners.begin() + part.count, isInside)) return part;
    const Polygon left = keep(part, [](Vec2 at) { return at.x; });
    const Polygon across = keep(left, [](Vec2 at) { return 1 - at.x; });
    const Polygon low = keep(across, [](Vec2 at) { return at.y; });
    return keep(low, [](Vec2 at) { return 1 - at.y; });
}
}

Outline::Outline(const Picture& picture, Box box) : middle(mix(box.from, box.to, .5f)) {
    for (const Vec2 share : picture.baked->outline) {
        const Vec2 point = box.from + Vec2{share.x, 1 - share.y} * (box.to - box.from); // the screen counts from above
        const Vec2 way = point - middle, step = rim.empty() ? way : point - rim.back().inner;
        const float length = std::hypot(way.x, way.y);
        if (length > SOFT && std::hypot(step.x, step.y) > CLOSE)
            rim.push_back({point - way * (SOFT / length), point + way * (SOFT / length)});
    }
}

void Outline::cut(const PageVertex* quad, std::vector<PageVertex>& vertices, std::vector<std::uint32_t>& indices) const {
    const PageVertex &first = quad[0], &right = quad[1], &up = quad[3];
    const Vec2 across = right.at - first.at, along = up.at - first.at;
    const float area = across.x * along.y - across.y * along.x;
    if (area == 0) return;
    const auto corner = [&](Vec2 at, float strength) {
        const Vec2 way = at - first.at;
        return Corner{{(way.x * along.y - way.y * along.x) / area, (across.x * way.y - across.y * way.x) / area}, strength};
    };
    const auto vertex = [&](const Corner& at) {
        PageVertex made{first.at + across * at.in.x + along * at.in.y,
                        {},
                        first.on + (right.on - first.on) * at.in.x + (up.on - first.on) * at.in.y};
        for (int i = 0; i < 4; ++i)
            made.colour[i] = static_cast<std::uint8_t>(static_cast<float>(first.colour[i]) * at.strength + .5f);
        return made;
    };
    const auto draw = [&](const Polygon& part) {
        const Polygon seen = within(part);
        const auto begin = static_cast<std::uint32_t>(vertices.size());
        for (std::size_t i = 0; i < seen.count; ++i) vertices.push_back(vertex(seen.corners[i]));
        for (std::uint32_t i = 2; i < seen.count; ++i) indices.insert(indices.end(), {begin, begin + i - 1, begin + i});
    };
    if (rim.empty()) return;
    const Corner centre = corner(middle, 1);
    const auto edge = [&](const Rim& at) { return std::pair(corner(at.inner, 1), corner(at.outer, 0)); };
    auto [inner, outer] = edge(rim.back());
    for (const Rim& next : rim) {
        const auto [nextInner, nextOuter] = edge(next);
        draw({{centre, inner, nextInner}, 3});
        draw({{inner, outer, nextOuter, nextInner}, 4});
        inner = nextInner, outer = nextOuter;
    }
}
