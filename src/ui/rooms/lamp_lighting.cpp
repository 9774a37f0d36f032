#include "ui/rooms/lamp_lighting.h"

#include "core/sound_manager.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "engine/tween.h"
#include "ui/rooms/room_effects.h"
#include "ui/rooms/room_move.h"

#include <algorithm>
#include <cmath>

namespace {
// Seconds
constexpr float GOES_DARK = .6f, HUSH = .9f; // before the first lamp
constexpr float NEXT_LAMP = .333f, LIGHTS = .25f, LAST_HUSH = .6f, COMES_NEARER = 1.6f;
constexpr float REACHES_ALL = 1.2f, DAY_BREAKS = .7f; // the great lantern's light, and how it is for each thing
constexpr float TIME_TO_LOOK = 2.6f;

constexpr Colour DARK{.2f, .22f, .42f, 1}, WARM{1, .72f, .34f, 0};
constexpr float TOGETHER = .01f; // units: lamps as far from the lantern light at once
}

void LampLighting::describe(Description<LampLighting>& d) {
    d.fields<&LampLighting::shine, &LampLighting::skyLanterns, &LampLighting::bars>();
}

bool LampLighting::fits(const Object& room) {
    return std::ranges::any_of(room.findAll<RoomThing>(), [](const RoomThing* thing) { return thing->isLamp; });
}

void LampLighting::goDark(const Object& room, const Object& greatLantern) {
    shine->setPosition(greatLantern.position());
    for (Sprite* sprite : room.findAll<Sprite>()) {
        if (!sprite->isActive()) continue;
        const Vec3 way = sprite->object().position() - greatLantern.position();
        auto* thing = sprite->get<RoomThing>();
        const bool isLamp = thing && thing->isLamp && &sprite->object() != &greatLantern;
        pieces.push_back({sprite, sprite->colour, std::hypot(way.x, way.y), isLamp ? thing : nullptr});
        colourTo(*sprite, sprite->colour * DARK, GOES_DARK);
    }
    std::ranges::sort(pieces, std::greater{}, &Piece::away);
    clearStage(true);
}

void LampLighting::clearStage(bool isClear) {
    constexpr float TIME = 1.2f;
    for (const Ref<Fade>& bar : bars) fadeTo(*bar, !isClear, TIME);
    countTo(object(), isClear, !isClear, TIME, [](float share) { SoundManager::setMusicShare(share); });
    Camera::main()->get<ShowsRoom>()->changeView(isClear ? ShowsRoom::View::ALL : ShowsRoom::View::ABOVE_BAR, TIME);
}

Routine LampLighting::lightUp() {
    co_await seconds(HUSH);
    SoundManager::play(ScreenSoundKeys::LAMPS_LIGHT);
    const Piece* last = nullptr;
    for (const Piece& piece : pieces) {
        if (!piece.lamp) continue;
        if (last && last->away - piece.away > TOGETHER) co_await seconds(NEXT_LAMP);
        light(piece);
        last = &piece;
    }
    Camera::main()->get<ShowsRoom>()->changeView(ShowsRoom::View::FILLING, COMES_NEARER);
    co_await seconds(NEXT_LAMP + LAST_HUSH);

    SoundManager::play(ScreenSoundKeys::GREAT_LANTERN_SHINES);
    shine->setActive(true);
    skyLanterns->setActive(true);
    lightEverything();
    co_await seconds(TIME_TO_LOOK);
}

void LampLighting::light(const Piece& piece) {
    constexpr float REST = .16f, SIZE = 1.5f, LARGEST = 7, OF_PICTURE = .64f; // the glow's; units
    colourTo(*piece.sprite, piece.colour, LIGHTS);
    piece.lamp->shine(0);

    const Bounds bounds = piece.sprite->bounds();
    auto& glow = Object::create("Glow", &object()).add<Sprite>();
    glow.picture = resources::picture("View/Textures/Rooms/glow");
    glow.additive = true, glow.order = piece.sprite->order, glow.colour = WARM;
    glow.object().setPosition(bounds.centre);
    const Vec2 size{std::min(bounds.size.x * SIZE, LARGEST), std::min(bounds.size.y * SIZE, LARGEST)};
    glow.object().setLocalScale({size.x / OF_PICTURE, size.y / OF_PICTURE, 1});
    fadeTo(glow, REST, LIGHTS);
    glows.emplace_back(&glow);
}

void LampLighting::lightEverything() {
    const float farthest = pieces.front().away;
    for (const Piece& piece : pieces)
        colourTo(*piece.sprite, piece.colour, DAY_BREAKS).delay(piece.away / farthest * REACHES_ALL);
    for (const Ref<Sprite>& glow : glows) fadeTo(*glow, 0, TIME_TO_LOOK).onComplete([glow] { glow->object().destroy(); });
    pieces.clear();
}
