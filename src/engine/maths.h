#pragma once

#include <cmath>

struct Vec2 {
    float x = 0, y = 0;
    bool operator==(const Vec2&) const = default;
};

struct Vec3 {
    float x = 0, y = 0, z = 0;
    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 v) : x(v.x), y(v.y) {}
    bool operator==(const Vec3&) const = default;
};

constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vec3 operator*(Vec3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec2 operator*(Vec2 a, float f) { return {a.x * f, a.y * f}; }
constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
struct Affine {                           // where an object's own points lie in the world, or in its parent
    float xx = 1, xy = 0, yx = 0, yy = 1; // what its x axis and its y axis become
    Vec2 at;
    constexpr Vec2 turn(Vec2 v) const { return {v.x * xx + v.y * yx, v.x * xy + v.y * yy}; }
    constexpr Vec2 operator()(Vec2 point) const { return turn(point) + at; }

    constexpr Affine operator*(const Affine& inner) const { // inner first
        const Vec2 x = turn({inner.xx, inner.xy}), y = turn({inner.yx, inner.yy});
        return {x.x, x.y, y.x, y.y, (*this)(inner.at)};
    }
    constexpr bool isFlat() const { return xx * yy == xy * yx; } // a scale of 0: nothing is seen there
    constexpr Affine inverse() const {                           // flat ones have none: everything lands on the origin
        const float area = xx * yy - xy * yx, f = area == 0 ? 0 : 1 / area;
        Affine back{yy * f, -xy * f, -yx * f, xx * f, {}};
        back.at = back.turn(at) * -1;
        return back;
    }
};

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Colour&) const = default;
};
constexpr Colour operator*(Colour a, Colour b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
constexpr float mix(float from, float to, float share) { return from + (to - from) * share; }
constexpr Vec2 mix(Vec2 from, Vec2 to, float share) { return from + (to - from) * share; }
constexpr Colour mix(Colour from, Colour to, float share) {
    return {mix(from.r, to.r, share), mix(from.g, to.g, share), mix(from.b, to.b, share), mix(from.a, to.a, share)};
}
struct Bounds {
    Vec3 centre;
    Vec2 size;
};
