/*
 * Writes a room as JSON text: a frame put together by hand around one object for each picture. The
 * subtype decides what an object holds. Walls and floors are tiled to a fixed width, and a pet
 * comes as a prefab. Everything but a pet gets a Sprite, and all of these but the ones that are
 * always there get a RoomThing too. The nested types mirror the nesting of the JSON.
 */
#include "layout.h"

#include "engine/json.h"

#include <cmath>
#include <map>

namespace {

// Walls and floors that go on past the picture's edges
constexpr float EXPAND_ROOM_WIDTH = 34.12f, FLOOR_PB_OFFSET = 2.33f;

constexpr std::string_view WALL = "mobile_wall", FLOOR = "mobile_floor", LANDSCAPE = "mobile_landscape",
                           ALWAYS = "always", // there before the first box is opened
    PET = "pet", LAMP = "lamp";

// Subtypes that are not listed get their layer plus 3, so from layer 0 upwards their order is
// above all of these.
const std::map<std::string_view, int> ORDERS{{WALL, 0}, {FLOOR, 0}, {"wall_drawing", 1}, {"carpet_object", 2}};
const std::map<std::string_view, std::string_view> SOUNDS{
    {"soft", "THING_PLACED_SOFT"}, {"glass", "THING_PLACED_GLASS"}, {LAMP, "THING_PLACED_GLASS"}};

struct Place { // numbers as people would write them
    Vec3 at;
    template <class J> void json(J& j) const {
        // A z of 0 is left out, so scales and the places of endless pictures have two numbers.
        at.z == 0 ? j.list(rounded(at.x), rounded(at.y)) : j.list(rounded(at.x), rounded(at.y), rounded(at.z));
    }
    // A float widened to double shows its error: 0.1f becomes 0.10000000149. Rounding to four
    // decimals gives 0.1 again.
    static double rounded(float value) { return std::round(double{value} * 1e4) / 1e4; }
};

class PlacedPicture {
public:
    explicit PlacedPicture(const TextureSceneData& item) : item(item) {}

    template <class J> void json(J& j) const {
        const bool isEndless = item.subtype == WALL || item.subtype == FLOOR;
        j("name", std::to_string(item.textureID));
        if (item.subtype == LANDSCAPE) j("active", false);
        // Endless pictures ignore their own position and all lie at (17.06, 2.33).
        j("position", isEndless ? Place{{EXPAND_ROOM_WIDTH / 2, FLOOR_PB_OFFSET}} : Place{item.position});
        if (item.rotation.z != 0) j("angle", Place::rounded(item.rotation.z));
        j("scale", Place{{item.scale.x, item.scale.y}});
        if (item.subtype == PET) {
            // The picture goes two levels down, into the Sprite of the Body.
            j("use", std::string("Prefabs/RoomScene/Pet")), j("change", Pet{{{item, false}}});
            return;
        }
        j("Sprite", Look{item, isEndless});
        if (item.subtype == ALWAYS) return;
        const auto sound = SOUNDS.find(item.subtype);
        j("RoomThing", Thing{std::string(sound == SOUNDS.end() ? "THING_PLACED_BIG" : sound->second), item.subtype == LAMP});
    }

private:
    struct Look {
        const TextureSceneData& item;
        bool isEndless;
        template <class J> void json(J& j) const {
            const auto order = ORDERS.find(item.subtype);
            j("picture", "Textures/" + std::to_string(item.textureID));
            j("order", order == ORDERS.end() ? item.layer + 3 : order->second);
            if (isEndless) j("mode", std::string("TILED")), j("size", Place{{EXPAND_ROOM_WIDTH, 0}});
            if (item.subtype != ALWAYS && item.subtype != PET) j("enabled", false); // until the player places it
        }
    };
    struct Body {
        Look look;
        template <class J> void json(J& j) const { j("Sprite", look); }
    };
    struct Pet {
        Body body;
        template <class J> void json(J& j) const { j("Body", body); }
    };
    struct Thing {
        std::string sound;
        bool isLamp;
        template <class J> void json(J& j) const {
            j("sound", sound);
            if (isLamp) j("isLamp", true);
        }
    };
    // Not a copy: the item must outlive this object, as it does in roomTemplate.
    const TextureSceneData& item;
};

}

std::string roomTemplate(const SceneDataConfig& room) {
    std::string all = "{ \"use\": \"Prefabs/RoomScene/Room\", \"children\": [\n";
    for (const TextureSceneData& item : room.data) {
        // The address tells the first item, the only one without a comma before it.
        if (&item != room.data.data()) all += ",\n";
        all += writeJson(PlacedPicture(item));
    }
    return all + "\n] }\n";
}
