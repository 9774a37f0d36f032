/*
 * Turns the JSON text of a controller into a Controller that refers to its parts by index, and
 * keeps it for the rest of the run. This takes two passes: the first follows "use" down to the
 * controller beneath and gathers the places of parameters, clips and layer parts by name, where
 * later files replace earlier ones. The second turns what is left into records, so the contents of
 * a replaced clip are not read at all. A mistake is told at its place and reading goes on; only a
 * path without a file gives no controller.
 */
#include "animator_clips.h"

#include "layout.h"
#include "ordered_map.h"
#include "resources.h"
#include "services.h"

#include <algorithm>
#include <cmath>
#include <map>

using namespace animation;

namespace {
// Serves one controller together with those it uses. compile() appends to the Controller, so it is
// called once, after read().
class Reader {
public:
    explicit Reader(Controller& into) : into(into) {}

    // A file with broken syntax counts as read but adds nothing, not even what it uses; a
    // controller that uses it keeps its own parts.
    bool read(const std::string& path) { // the used controller first; what this one says replaces its parts by name
        auto text = resources::text(path);
        if (!text) return false;
        // Each document has its own place on the heap, so `file` and the places in it stay valid
        // when the recursion below makes the vector grow.
        const DataFile& file = *files.emplace_back(std::make_unique<DataFile>(path, std::move(*text)));
        const DataPlace root{file.document.root(), &file};
        if (const auto& fault = file.document.fault()) {
            data::report(path, *fault);
            return true;
        }
        // This file is already counted, so the eleventh of a chain can't use another one. A
        // controller that uses itself, directly or in a circle, ends here with a fault and not in
        // endless recursion.
        if (const auto used = root.value.find("use"); used && (files.size() > 10 || !read(std::string(used->text()))))
            root.at(*used).fault("there is no such controller");
        for (const JsonValue& member : root.value) {
            const DataPlace place = root.at(member);
            const std::string_view key = member.key();
            if (key == "parameters")
                collect(parameters, place);
            else if (key == "clips")
                collect(clips, place);
            else if (key == "layers")
                for (const JsonValue& layer : member) collectLayer(place.at(layer));
            else if (key != "use")
                place.fault("a controller has no such property");
        }
        return true;
    }

    // Parameters and clips come before the layers, whose conditions and states look them up by
    // name in the finished lists and keep the index.
    void compile() {
        for (auto& [name, place] : parameters) readParameter(std::string(name), *place);
        for (auto& [name, place] : clips) readClip(std::string(name), *place);
        for (auto& [name, parts] : layers) readLayer(name, parts);
    }
private:
    using Places = OrderedMap<std::string_view, std::optional<DataPlace>>;
    // These are replaced one by one: a layer that gives only a "start" keeps the "states" and the
    // "when" that the used controller gave to the layer of that name.
    struct LayerParts {
        Places states;
        std::optional<DataPlace> start, when;
    };

    static void collect(Places& into, const DataPlace& record) {
        if (record.value.kind() != JsonKind::RECORD) record.fault("{ } with its members is expected");
        // The later place takes over the whole entry: when both files have a clip "show", none of
        // the first one's keys remain.
        for (const JsonValue& member : record.value) into[member.key()].emplace(record.at(member));
    }

    void collectLayer(const DataPlace& layer) {
        const auto name = layer.value.find("name");
        // Layers without a name are all "Base", so they are merged, even within one file.
        LayerParts& parts = layers[std::string(name ? name->text() : "Base")];
        for (const JsonValue& member : layer.value) {
            const DataPlace place = layer.at(member);
            if (member.key() == "states")
                collect(parts.states, place);
            else if (member.key() == "start")
                parts.start.emplace(place);
            else if (member.key() == "when")
                parts.when.emplace(place);
            else if (member.key() != "name")
                place.fault("a layer has no such property");
        }
    }

    // A value of 3 starts with 3, true with 1, and the name of a kind with 0. "number" and
    // "switch" make the same parameter; only "trigger" is marked.
    void readParameter(std::string name, const DataPlace& from) {
        const std::string_view text = from.value.text();
        int start = 0;
        if (from.value.kind() == JsonKind::NUMBER)
            start = from.value.as<int>();
        else if (from.value.kind() == JsonKind::FLAG)
            start = from.value.as<bool>();
        else if (text != "trigger" && text != "number" && text != "switch")
            from.fault("a parameter is a \"trigger\", \"number\" or \"switch\", or the value it starts with");
        // It is added even after a fault, so that conditions that name it still find it.
        into.parameters.push_back({std::move(name), text == "trigger", start});
    }

    void readClip(std::string name, const DataPlace& from) {
        Clip clip{.name = std::move(name), .length = -1, .loops = false, .tracks = {}, .calls = {}};
        float last = 0;
        for (const JsonValue& member : from.value) {
            const DataPlace place = from.at(member);
            if (member.key() == "length")
                clip.length = place.as<float>();
            else if (member.key() == "loop")
                clip.loops = place.as<bool>();
            else if (member.key() == "keys")
                for (const JsonValue& track : member) readTrack(clip, place.at(track), last);
            else if (member.key() == "calls")
                for (const JsonValue& call : member) {
                    const std::vector<JsonValue> items(call.begin(), call.end());
                    if (items.size() < 2 || items.size() > 3) {
                        place.at(call).fault("[time, \"Component.operation\"] is expected, and perhaps an argument");
                        continue;
                    }
                    const auto argument = items.size() == 3 ? std::optional(items[2]) : std::nullopt;
                    const float time = place.at(items[0]).as<float>();
                    // Keeps the calls sorted by time, in whatever order the file has them; those
                    // at the same time stay in the order of the file.
                    clip.calls.insert(std::ranges::upper_bound(clip.calls, time, {}, &Call::time),
                                      {time, OperationCall::read(place.at(items[1]), argument)});
                    last = std::max(last, time);
                }
            else
                place.fault("a clip has no such property");
        }
        // Without a length it is still -1, and the latest key or call ends the clip: keys up to
        // 0.28 and a call at 0.3 make it 0.3 long.
        if (clip.length < 0) clip.length = last;
        // The tolerance allows for rounding: with a length of 0.28, a key at 0.28005 passes and
        // one at 0.281 is told.
        if (last > clip.length + TOLERANCE) from.fault("something comes after its end");
        into.clips.push_back(std::move(clip));
    }

    void readTrack(Clip& clip, const DataPlace& from, float& last) { // "Panel/Title:alpha", or "alpha" of the object itself
        const std::string_view key = from.value.key();
        const std::size_t colon = key.rfind(':');
        const std::string path(key.substr(0, colon == key.npos ? 0 : colon));
        const std::string_view name = key.substr(colon == key.npos ? 0 : colon + 1);
        // The names stand in the order of the enum, so the index is the property: "alpha" gives
        // 12. An unknown name gives 17, the end of the list, which is COMPONENT. A new property
        // therefore has to go into both lists at the same place, before COMPONENT.
        const auto known = std::ranges::find(PROPERTIES, name);
        const auto property = static_cast<Property>(known - PROPERTIES.begin());
        const ComponentClass* component = property == Property::COMPONENT ? componentClass(name) : nullptr;
        if (property == Property::COMPONENT && !component) return from.fault("clips can't change this");

        const auto isSame = [&](const Target& t) { return t.path == path && t.property == property && t.component == component; };
        // Tracks that write the same property at the same path share one target, also across
        // clips.
        const auto target = std::ranges::find_if(into.targets, isSame);
        // For a new target this is the distance to the end, just the index it gets from push_back
        // below. That call may move the list, so the iterator isn't used after it.
        Track track{static_cast<int>(target - into.targets.begin()), {}};
        if (target == into.targets.end()) into.targets.push_back({path, property, component, from.where()});
        for (const JsonValue& key : from.value) {
            const std::vector<JsonValue> items(key.begin(), key.end());
            const DataPlace place = from.at(key);
            // Leaves out the whole track, not only this key.
            if (items.size() < 2 || items.size() > 3) return place.fault("[time, value] is expected, and perhaps an easing");
            track.keys.push_back({from.at(items[0]).as<float>(), readValue(property, from.at(items[1])),
                                  items.size() == 3 ? from.at(items[2]).as<Easing>() : Easing::LINEAR});
            // The first key is compared with 0, each other one with the key before it. Equal times
            // are allowed.
            if (track.keys.back().time < (track.keys.size() > 1 ? track.keys.end()[-2].time : 0))
                place.fault("keys go forward in time");
            last = std::max(last, track.keys.back().time);
        }
        if (track.keys.empty()) return from.fault("a list of keys is expected");
        clip.tracks.push_back(std::move(track));
    }

    // Numbers fill the array from the front and the rest stays 0: a size of [200, 80] becomes 200,
    // 80, 0, 0. Switches become 1 or 0, and only a sprite sets the picture.
    static Value readValue(Property property, const DataPlace& from) {
        switch (property) {
        case Property::POSITION:
        case Property::ANGLES: {
            const Vec3 v = from.as<Vec3>();
            return {{v.x, v.y, v.z}};
        }
        case Property::SCALE:
        case Property::SIZE: {
            const Vec2 v = from.as<Vec2>();
            return {{v.x, v.y}};
        }
        case Property::COLOUR: {
            const Colour c = from.as<Colour>();
            return {{c.r, c.g, c.b, c.a}};
        }
        case Property::SPRITE: return {{}, from.as<const Picture*>()};
        case Property::ACTIVE:
        case Property::TOUCHES:
        case Property::COMPONENT: return {{from.as<bool>() ? 1.f : 0.f}};
        default: return {{from.as<float>()}};
        }
    }

    void readLayer(const std::string& name, LayerParts& parts) {
        StateMachine& layer = into.layers.emplace_back(StateMachine{.name = name, .start = 0, .when = {}, .states = {}});
        for (auto& [state, place] : parts.states)
            layer.states.push_back({std::string(state), -1, {}, {}}); // they name each other
        // The states were added in the order of parts.states, so i means the same state in both.
        // None may be added in this loop, or the reference to the current one could dangle.
        for (std::size_t i = 0; i < layer.states.size(); ++i) {
            State& state = layer.states[i];
            const DataPlace& from = *parts.states.at(i).second;
            for (const JsonValue& member : from.value) {
                const DataPlace place = from.at(member);
                if (member.key() == "clip") {
                    state.clip = indexOf(into.clips, member.text());
                    if (state.clip < 0) place.fault("there is no clip \"" + std::string(member.text()) + "\"");
                } else if (member.key() == "when")
                    state.when = readTransitions(layer, place);
                else if (member.key() == "then")
                    state.then = readTransitions(layer, place);
                else
                    place.fault("a state has no such property");
            }
            // Waits until all members are read, as "then" may stand before "clip".
            if (!state.then.empty() && state.clip >= 0 && into.clips[state.clip].loops)
                from.fault("its clip loops, so there is no \"then\"");
        }
        if (parts.when) layer.when = readTransitions(layer, *parts.when);
        // An unknown start gives -1, which becomes the first state.
        if (parts.start) layer.start = std::max(0, readState(layer, *parts.start));
        // A layer without states gets one with no name and no clip, so that the start index always
        // points to something.
        if (layer.states.empty()) layer.states.emplace_back();
    }

    static int readState(const StateMachine& layer, const DataPlace& from) {
        const int found = indexOf(layer.states, from.value.text());
        if (found < 0) from.fault("there is no state \"" + std::string(from.value.text()) + "\"");
        return found;
    }

    // Each member of a record is one transition, its key the conditions and its value the state;
    // they keep the order of the file.
    std::vector<Transition> readTransitions(const StateMachine& layer, const DataPlace& from) {
        std::vector<Transition> all;
        // A plain name, as in "then": "rest", makes one transition without conditions.
        if (from.value.kind() != JsonKind::RECORD) {
            if (const int state = readState(layer, from); state >= 0) all.push_back({{}, state});
            return all;
        }
        for (const JsonValue& member : from.value) {
            Transition transition{{}, readState(layer, from.at(member))};
            // Takes one condition a round: "hp<2, !isOn" gives "hp<2", then " !isOn". The last has
            // no comma, so the limit to the size empties the rest and ends the loop.
            for (std::string_view rest = member.key(); !rest.empty();) {
                const std::size_t comma = std::min(rest.find(','), rest.size());
                readCondition(transition, rest.substr(0, comma), from.at(member));
                rest.remove_prefix(std::min(comma + 1, rest.size()));
            }
            // Dropped only now, so that mistakes in its conditions are told even when its state is
            // unknown.
            if (transition.state >= 0) all.push_back(std::move(transition));
        }
        return all;
    }

    // Every form becomes a comparison with a whole number: "Hide" is Hide != 0, "!isOn" is isOn =
    // 0, and "hp<2" is split at its sign.
    void readCondition(Transition& transition, std::string_view text, const DataPlace& from) { // "Hide", "!isOn", "hp<2"
        std::string_view name = trimmed(text), value = "0";
        std::string_view sign = "!=";
        if (name.starts_with('!'))
            name.remove_prefix(1), sign = "=";
        else
            for (const Relation& relation : RELATIONS)
                if (const std::size_t place = name.find(relation.sign); place != name.npos) {
                    sign = relation.sign;
                    value = trimmed(name.substr(place + sign.size()));
                    name = name.substr(0, place);
                    break;
                }
        std::int64_t number = 0;
        if (!JsonValue::number(value, number)) from.fault("a whole number is expected");
        const int parameter = indexOf(into.parameters, trimmed(name));
        if (parameter < 0) return from.fault("there is no parameter \"" + std::string(trimmed(name)) + "\"");
        transition.usesTrigger |= into.parameters[parameter].isTrigger;
        // The sign comes from RELATIONS or is one of the two set above, which are in it too, so
        // the search always finds one.
        transition.conditions.push_back(
            {parameter, std::ranges::find(RELATIONS, sign, &Relation::sign)->holds, static_cast<int>(number)});
    }

    // Takes off spaces only, no tabs. The result is a view into the same text.
    static std::string_view trimmed(std::string_view text) {
        while (text.starts_with(' ')) text.remove_prefix(1);
        while (text.ends_with(' ')) text.remove_suffix(1);
        return text;
    }

    Controller& into;
    // The places and the names in the maps below point into these documents, so they are declared
    // first and destroyed last.
    std::vector<std::unique_ptr<DataFile>> files;
    Places parameters, clips;
    OrderedMap<std::string, LayerParts> layers;
};

}

// Controllers are never removed from the map and each has its own allocation, so the pointer stays
// valid while others are loaded. A missing file isn't remembered: the next call looks for it
// again.
const Controller* controllerAt(std::string_view path) {
    static std::map<std::string, std::unique_ptr<Controller>, std::less<>> loaded;
    if (const auto known = loaded.find(path); known != loaded.end()) return known->second.get();
    auto fresh = std::make_unique<Controller>();
    fresh->path = path;
    Reader reader(*fresh);
    if (!reader.read(fresh->path)) return nullptr;
    reader.compile();
    // The move is only a cast until the assignment runs, so the path can still be read for the
    // key.
    return (loaded[fresh->path] = std::move(fresh)).get();
}

// After a fault `into` is null.
void read(const DataPlace& from, const Controller*& into) {
    into = controllerAt(from.value.text());
    if (!into) from.fault("there is no controller \"" + std::string(from.value.text()) + "\"");
}
