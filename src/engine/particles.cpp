#include "frame.h"
#include "painter.h"
#include "services.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr float DEGREE = std::numbers::pi_v<float> / 180;
constexpr float STEP = 1 / 30.f; // longer frames are cut into such, so that paths stay alike

template <class T> T over(const std::vector<T>& values, float share) {
    const float place = share * static_cast<float>(values.size() - 1);
    const std::size_t first = std::min(static_cast<std::size_t>(place), values.size() - 1);
    return mix(values[first], values[std::min(first + 1, values.size() - 1)], place - static_cast<float>(first));
}
}

struct Particles::Grain {
    Vec2 at, speed;
    float age, life, size, angle, spin;
    const Picture* picture;
    std::uint32_t number;
};

namespace {
template <class T> std::vector<T*>& living() {
    static std::vector<T*> all;
    return all;
}
}
Particles::Particles() = default;
Particles::~Particles() { std::erase(living<Particles>(), this); }
Trail::Trail() { living<Trail>().push_back(this); }
Trail::~Trail() { std::erase(living<Trail>(), this); }

void particles::update(float seconds) {
    // Most of them wait, switched off, for their moment: they come back when they restart.
    std::erase_if(living<Particles>(), [](const Particles* one) { return !one->isActive(); });
    for (Particles* one : living<Particles>()) one->advance(seconds);
    for (Trail* one : living<Trail>())
        if (one->isActive()) one->follow(seconds);
}

float Particles::duration() const { return after + (rate > 0 ? lasts : 0) + life.high; }
bool Particles::isPlaying() const { return isActive() && (loops || time < duration()); }

void Particles::restart() {
    if (std::ranges::find(living<Particles>(), this) == living<Particles>().end()) living<Particles>().push_back(this);
    grains.clear();
    time = owed = 0;
    hasBurst = false;
    dice = static_cast<std::uint64_t>(engine().effectsRandom.whole(1, 1 << 30)) * 0x9e3779b97f4a7c15u;
}

float Particles::random(Range range) {
    dice ^= dice << 13;
    dice ^= dice >> 7;
    dice ^= dice << 17;
    return mix(range.low, range.high, static_cast<float>(dice >> 40) / static_cast<float>(1 << 24));
}

void Particles::emit(float age) {
    const float way = (towards + random({-spread / 2, spread / 2})) * DEGREE;
    const Vec2 direction{std::cos(way), std::sin(way)};
    const Vec2 start = Vec2{random({-.5f, .5f}), random({-.5f, .5f})} * box + direction * radius;
    const float pace = random(speed);
    Grain grain{start,   direction * pace, age, std::max(random(life), .001f), random(size), startAngle, random(spin) * DEGREE,
                picture, emitted++};
    if (anyAngle) grain.angle += random({0, 2 * std::numbers::pi_v<float>});
    if (!pictures.empty())
        grain.picture = pictures[static_cast<std::size_t>(random({0, static_cast<float>(pictures.size()) - .001f}))];
    if (!follows) {
        const Affine world = object().toWorld();
        grain.at = world(grain.at);
        grain.speed = world.turn(grain.speed);
        grain.size *= std::sqrt(std::abs(world.xx * world.yy - world.xy * world.yx));
    }
    grain.at = grain.at + grain.speed * age;
    grains.push_back(grain);
}

void Particles::advance(float seconds) {
    for (; seconds > STEP * 1.5f; seconds -= STEP) step(STEP);
    step(seconds);
}

void Particles::step(float seconds) {
    // Those that are out go on.
    const float kept = std::max(0.f, 1 - drag * seconds);
    for (Grain& grain : grains) {
        grain.age += seconds;
        grain.speed = grain.speed * kept + gravity * seconds;
        grain.at = grain.at + grain.speed * seconds;
        grain.angle += grain.spin * seconds;
    }
    std::erase_if(grains, [](const Grain& grain) { return grain.age >= grain.life; });

    // New ones come: the burst once a round, the others evenly.
    time += seconds;
    const float since = time - after;
    if (since < 0) return;
    if (!hasBurst) {
        hasBurst = true;
        for (int i = 0; i < burst; ++i) emit(0);
    }
    if (loops || since <= lasts) {
        owed += rate * std::min(seconds, since);
        for (; owed >= 1; --owed) emit((owed - 1) / rate);
    }
    if (loops && since >= lasts) {
        time = after;
        hasBurst = false;
    }
}

void Particles::paint(Painter& painter) const {
    if (!follows) painter.useWorldUnits();
    for (const Grain& grain : grains) {
        const float share = grain.age / grain.life;
        const float wide = grain.size * over(sizes, share);
        const Colour shown = colours.empty() ? colour : over(colours, share) * colour;
        if (wide <= 0 || shown.a <= 0) continue;
        const float pace = std::hypot(grain.speed.x, grain.speed.y);
        const Vec2 whole = grain.picture ? grain.picture->size : Vec2{1, 1};
        const Vec2 size{wide * (1 + stretch * pace), wide * whole.y / whole.x};
        painter.number(grain.number);
        const float angle = grain.angle + (facing ? std::atan2(grain.speed.y, grain.speed.x) : 0);
        if (grain.picture)
            painter.turned(*grain.picture, grain.at, size, angle, shown);
        else
            painter.plain({grain.at - size * .5f, size}, shown);
    }
}
