#include "animator.h"

#include "drawing.h"
#include "ordered_map.h"
#include "resources.h"
#include "services.h"
#include "templates.h"
#include "tween.h"
#include "widgets.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace {
constexpr double TOLERANCE = 1e-4; // seconds

enum class Property {
    POSITION,
    X,
    Y,
    ANGLE,
    ANGLES,
    SCALE,
    SCALE_X,
    SCALE_Y,
    SIZE,
    WIDTH,
    HEIGHT,
    COLOUR,
    ALPHA,
    FILLED,
    SPRITE,
    ACTIVE,
    TOUCHES,
    COMPONENT
};
constexpr std::array<std::string_view, 17> PROPERTIES{"position", "x",      "y",      "angle",  "angles", "scale",
                                                      "scaleX",   "scaleY", "size",   "width",  "height", "colour",
                                                      "alpha",    "filled", "sprite", "active", "touches"};

bool isSize(Property property) { return property >= Property::SIZE && property <= Property::HEIGHT; }

struct Value {
    std::array<float, 4> numbers{};
    const Picture* picture = nullptr;
};
struct Key {
    float time;
    Value value;
    Easing easing; // on the way to it
};
struct Track {
    int target;
    std::vector<Key> keys;
};
struct Call {
    float time;
    OperationCall operation;
};
struct Clip {
    std::string name;
    float length = 0;
    bool loops = false;
    std::vector<Track> tracks;
    std::vector<Call> calls;
};
struct Condition {
    int parameter;
    std::string_view relation;
    int value;
    bool holds(int now) const {
        if (relation == "<") return now < value;
        if (relation == ">") return now > value;
        if (relation == "<=") return now <= value;
        if (relation == ">=") return now >= value;
        return (now == value) == (relation == "=");
    }
};
struct Transition {
    std::vector<Condition> conditions;
    int state;
    bool usesTrigger = false;
};
struct State {
    std::string name;
    int clip = -1;
    std::vector<Transition> when, then;
};
struct Level { // of states; called a layer outside
    std::string name;
    int start = 0;
    std::vector<Transition> when;
    std::vector<State> states;
};
struct Parameter {
    std::string name;
    bool isTrigger;
    int start;
};
struct Target {
    std::string path;
    Property property;
    const ComponentClass* component; // to be switched
    std::string where;
    mutable bool isMissed = false; // told once
};

template <class List> int indexOf(const List& list, std::string_view name) {
    const auto found = std::ranges::find(list, name, [](auto& item) -> std::string_view { return item.name; });
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}
}

struct Controller { // shared by all animators that play it
    std::string path;
    std::vector<Parameter> parameters;
    std::vector<Level> layers;
    std::vector<Clip> clips;
    std::vector<Target> targets; // everything that any of its clips writes
};

// Reading controller files

namespace {
class Reader {
public:
    explicit Reader(Controller& into) : into(into) {}

    bool read(const std::string& path) { // the used controller first; what this one says replaces its parts by name
        auto text = resources::text(path);
        if (!text) return false;
        const DataFile& file = *files.emplace_back(std::make_unique<DataFile>(path, std::move(*text)));
        const DataPlace root{file.document.root(), &file};
        if (const auto& fault = file.document.fault()) {
            data::report(path + ":" + std::to_string(fault->line) + ": " + fault->text);
            return true;
        }
        if (const auto used = root.value.find("use"); used && (files.size() > 10 || !read(std::string(used->text()))))
            root.at(*used).fault("there is no such controller");
        for (const JsonValue& member : root.value) {
            const DataPlace place = root.at(member);
            const std::string_view key = member.key();
            if (key == "parameters")
                collect(parameters, place);
            else if (key == "clips")
                collect(clips, place);
            else if (key == "layers") {
                for (const JsonValue& layer : member) {
                    const auto name = layer.find("name");
                    LayerParts& parts = layers[std::string(name ? name->text() : "Base")];
                    for (const JsonValue& part : layer)
                        if (part.key() == "states")
                            collect(parts.states, place.at(part));
                        else if (part.key() == "start" || part.key() == "when")
                            parts.rest[part.key()] = place.at(part);
                        else if (part.key() != "name")
                            place.at(part).fault("a layer has no such property");
                }
            } else if (key != "use")
                place.fault("a controller has no such property");
        }
        return true;
    }

    void compile() {
        for (auto& [name, place] : parameters) readParameter(std::string(name), *place);
        for (auto& [name, place] : clips) readClip(std::string(name), *place);
        for (auto& [name, parts] : layers) readLayer(name, parts);
    }
private:
    using Places = OrderedMap<std::string_view, std::optional<DataPlace>>;
    struct LayerParts {
        Places states, rest;
    };

    static void collect(Places& into, const DataPlace& record) {
        if (record.value.kind() != JsonKind::RECORD) record.fault("{ } with its members is expected");
        for (const JsonValue& member : record.value) into[member.key()].emplace(record.at(member));
    }

    void readParameter(std::string name, const DataPlace& from) {
        const std::string_view text = from.value.text();
        int start = 0;
        if (from.value.kind() == JsonKind::NUMBER)
            start = from.value.as<int>();
        else if (from.value.kind() == JsonKind::FLAG)
            start = from.value.as<bool>();
        else if (text != "trigger" && text != "number" && text != "switch")
            from.fault("a parameter is a \"trigger\", \"number\" or \"switch\", or the value it starts with");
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
                    clip.calls.insert(std::ranges::upper_bound(clip.calls, time, {}, &Call::time),
                                      {time, OperationCall::read(place.at(items[1]), argument)});
                    last = std::max(last, time);
                }
            else
                place.fault("a clip has no such property");
        }
        if (clip.length < 0) clip.length = last;
        if (last > clip.length + TOLERANCE) from.fault("something comes after its end");
        into.clips.push_back(std::move(clip));
    }

    void readTrack(Clip& clip, const DataPlace& from, float& last) { // "Panel/Title:alpha", or "alpha" of the object itself
        const std::string_view key = from.value.key();
        const std::size_t colon = key.rfind(':');
        const std::string path(key.substr(0, colon == key.npos ? 0 : colon));
        const std::string_view name = key.substr(colon == key.npos ? 0 : colon + 1);
        const auto known = std::ranges::find(PROPERTIES, name);
        const auto property = static_cast<Property>(known - PROPERTIES.begin());
        const ComponentClass* component = property == Property::COMPONENT ? componentClass(name) : nullptr;
        if (property == Property::COMPONENT && !component) return from.fault("clips can't change this");

        const auto isSame = [&](const Target& t) { return t.path == path && t.property == property && t.component == component; };
        const auto target = std::ranges::find_if(into.targets, isSame);
        Track track{static_cast<int>(target - into.targets.begin()), {}};
        if (target == into.targets.end()) into.targets.push_back({path, property, component, from.where()});
        for (const JsonValue& key : from.value) {
            const std::vector<JsonValue> items(key.begin(), key.end());
            const DataPlace place = from.at(key);
            if (items.size() < 2 || items.size() > 3) return place.fault("[time, value] is expected, and perhaps an easing");
            track.keys.push_back({from.at(items[0]).as<float>(), readValue(property, from.at(items[1])),
                                  items.size() == 3 ? from.at(items[2]).as<Easing>() : Easing::LINEAR});
            if (track.keys.back().time < (track.keys.size() > 1 ? track.keys.end()[-2].time : 0))
                place.fault("keys go forward in time");
            last = std::max(last, track.keys.back().time);
        }
        if (track.keys.empty()) return from.fault("a list of keys is expected");
        clip.tracks.push_back(std::move(track));
    }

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
        Level& layer = into.layers.emplace_back(Level{.name = name, .start = 0, .when = {}, .states = {}});
        for (auto& [state, place] : parts.states)
            layer.states.push_back({std::string(state), -1, {}, {}}); // they name each other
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
            if (!state.then.empty() && state.clip >= 0 && into.clips[state.clip].loops)
                from.fault("its clip loops, so there is no \"then\"");
        }
        if (const auto when = parts.rest.find("when")) layer.when = readTransitions(layer, **when);
        if (const auto start = parts.rest.find("start")) layer.start = std::max(0, readState(layer, **start));
        if (layer.states.empty()) layer.states.emplace_back();
    }

    static int readState(const Level& layer, const DataPlace& from) {
        const int found = indexOf(layer.states, from.value.text());
        if (found < 0) from.fault("there is no state \"" + std::string(from.value.text()) + "\"");
        return found;
    }

    std::vector<Transition> readTransitions(const Level& layer, const DataPlace& from) {
        std::vector<Transition> all;
        if (from.value.kind() != JsonKind::RECORD) {
            if (const int state = readState(layer, from); state >= 0) all.push_back({{}, state});
            return all;
        }
        for (const JsonValue& member : from.value) {
            Transition transition{{}, readState(layer, from.at(member))};
            for (std::string_view rest = member.key(); !rest.empty();) {
                const std::size_t comma = std::min(rest.find(','), rest.size());
                readCondition(transition, rest.substr(0, comma), from.at(member));
                rest.remove_prefix(std::min(comma + 1, rest.size()));
            }
            if (transition.state >= 0) all.push_back(std::move(transition));
        }
        return all;
    }

    void readCondition(Transition& into, std::string_view text, const DataPlace& from) { // "Hide", "!isOn", "hp<2"
        const auto trimmed = [](std::string_view s) {
            while (s.starts_with(' ')) s.remove_prefix(1);
            while (s.ends_with(' ')) s.remove_suffix(1);
            return s;
        };
        text = trimmed(text);
        static constexpr std::string_view RELATIONS[] = {"<=", ">=", "!=", "=", "<", ">"};
        Condition condition{-1, "!=", 0};
        std::string_view name = text;
        if (text.starts_with('!'))
            name = trimmed(text.substr(1)), condition.relation = "=";
        else
            for (const std::string_view relation : RELATIONS) {
                const std::size_t place = text.find(relation);
                if (place == text.npos) continue;
                std::int64_t value = 0;
                if (!JsonValue::number(trimmed(text.substr(place + relation.size())), value))
                    from.fault("a whole number is expected");
                condition = {-1, relation, static_cast<int>(value)};
                name = trimmed(text.substr(0, place));
                break;
            }
        condition.parameter = indexOf(this->into.parameters, name);
        if (condition.parameter < 0) return from.fault("there is no parameter \"" + std::string(name) + "\"");
        into.usesTrigger = into.usesTrigger || this->into.parameters[condition.parameter].isTrigger;
        into.conditions.push_back(condition);
    }

    Controller& into;
    std::vector<std::unique_ptr<DataFile>> files;
    Places parameters, clips;
    OrderedMap<std::string, LayerParts> layers;
};

const Controller* controllerAt(std::string_view path) {
    static std::map<std::string, std::unique_ptr<Controller>, std::less<>> loaded;
    if (const auto known = loaded.find(path); known != loaded.end()) return known->second.get();
    auto fresh = std::make_unique<Controller>();
    fresh->path = path;
    Reader reader(*fresh);
    if (!reader.read(fresh->path)) return nullptr;
    reader.compile();
    return (loaded[fresh->path] = std::move(fresh)).get();
}
}

void read(const DataPlace& from, const Controller*& into) {
    into = controllerAt(from.value.text());
    if (!into) from.fault("there is no controller \"" + std::string(from.value.text()) + "\"");
}

// Playing them

struct Playback {
    struct Bound {
        Ref<Object> object;
        Fade* fade = nullptr; // components live as long as their object
        Graphic* graphic = nullptr;
        Rect* rect = nullptr;
        Component* component = nullptr; // the one that is switched
        Value before;                   // what it was when the animator began
        bool isWritten = false;
    };
    struct Layer {
        int state = 0;
        double since = 0;
        int round = 0; // of a loop
        std::size_t nextCall = 0;
        bool isOver = false;
    };
    struct Due {
        Ref<Animator> animator;
        const Playback* playback;
        std::uint32_t run;
        const OperationCall* call;
    };
    static inline std::vector<Playback*> awake; // all others cost nothing
    static inline std::vector<Due> due;

    explicit Playback(Animator& animator) : animator(animator) {}
    ~Playback() { sleep(); }

    Animator& animator;
    const Controller* controller = nullptr;
    std::vector<int> parameters;
    std::vector<Layer> layers;
    std::vector<Bound> bound;
    std::uint32_t run = 0; // each start anew makes void what was due before
    bool isAwake = false, hasBegun = false, isTold = false;

    void wake() {
        if (!isAwake) awake.push_back(this);
        isAwake = true;
    }
    void sleep() {
        if (isAwake) std::ranges::replace(awake, this, nullptr);
        isAwake = false;
    }
    int* parameter(std::string_view name) {
        if (!controller || !animator.isActive()) return nullptr;
        const int found = indexOf(controller->parameters, name);
        if (found < 0) return nullptr;
        isTold = true;
        wake();
        return &parameters[found];
    }

    void reset(bool putsBack) {
        ++run;
        sleep();
        hasBegun = false;
        parameters.clear();
        if (controller)
            for (const Parameter& parameter : controller->parameters) parameters.push_back(parameter.start);
        for (std::size_t i = 0; i < bound.size(); ++i)
            if (std::exchange(bound[i].isWritten, false) && putsBack && bound[i].object) write(i, bound[i].before);
    }

    void bind() {
        bound.resize(controller ? controller->targets.size() : 0);
        for (std::size_t i = 0; i < bound.size(); ++i)
            if (!bound[i].object) bound[i] = find(controller->targets[i]);
    }
    Bound find(const Target& target) const {
        Object* object = &animator.object();
        for (std::string_view rest = target.path; object && !rest.empty();) {
            const std::size_t slash = std::min(rest.find('/'), rest.size());
            const auto child = std::ranges::find(object->children(), rest.substr(0, slash),
                                                 [](Object* o) -> std::string_view { return o->name(); });
            object = child == object->children().end() ? nullptr : *child;
            rest.remove_prefix(std::min(slash + 1, rest.size()));
        }
        Bound found;
        found.object = object;
        if (object) {
            const bool fades = target.property == Property::ALPHA || target.property == Property::TOUCHES;
            const bool draws = fades || target.property == Property::COLOUR || target.property == Property::SPRITE;
            const bool fills = target.property == Property::FILLED, sizes = isSize(target.property);
            if (fades) found.fade = object->get<Fade>();
            if (draws) found.graphic = object->get<Graphic>();
            if (fills) found.graphic = object->get<Sprite>();
            if (sizes) found.rect = object->get<Rect>();
            if (target.component) found.component = object->get(target.component->type);
            if ((draws && !found.fade && !found.graphic) || (fills && !found.graphic) || (sizes && !found.rect) ||
                (target.component && !found.component))
                found = {};
        }
        if (!found.object && !std::exchange(target.isMissed, true))
            data::report(target.where + ": \"" + animator.object().name() + "\" has no such object or component");
        return found;
    }

    Value now(std::size_t place) const {
        const Bound& at = bound[place];
        const Vec3 position = at.object->localPosition(), angles = at.object->localAngles(), scale = at.object->localScale();
        switch (controller->targets[place].property) {
        case Property::POSITION: return {{position.x, position.y, position.z}};
        case Property::X: return {{position.x}};
        case Property::Y: return {{position.y}};
        case Property::ANGLE: return {{angles.z}};
        case Property::ANGLES: return {{angles.x, angles.y, angles.z}};
        case Property::SCALE: return {{scale.x, scale.y}};
        case Property::SCALE_X: return {{scale.x}};
        case Property::SCALE_Y: return {{scale.y}};
        case Property::SIZE: return {{at.rect->sizeDelta.x, at.rect->sizeDelta.y}};
        case Property::WIDTH: return {{at.rect->sizeDelta.x}};
        case Property::HEIGHT: return {{at.rect->sizeDelta.y}};
        case Property::FILLED: return {{static_cast<Sprite&>(*at.graphic).filled}};
        case Property::COLOUR: return {{at.graphic->colour.r, at.graphic->colour.g, at.graphic->colour.b, at.graphic->colour.a}};
        case Property::ALPHA: return {{at.fade ? at.fade->alpha : at.graphic->colour.a}};
        case Property::SPRITE: return {{}, at.graphic->picture};
        case Property::ACTIVE: return {{at.object->isActiveItself() ? 1.f : 0.f}};
        case Property::TOUCHES: return {{(at.fade ? at.fade->catchesTouches : at.graphic->catchesTouches) ? 1.f : 0.f}};
        case Property::COMPONENT: return {{at.component->isEnabled() ? 1.f : 0.f}};
        }
        return {};
    }

    void write(std::size_t place, const Value& value) const { // last thing done with `bound`: callbacks may change it
        const Bound at = bound[place];
        Object& object = *at.object;
        const auto& n = value.numbers;
        const Vec3 position = object.localPosition(), angles = object.localAngles(), scale = object.localScale();
        switch (controller->targets[place].property) {
        case Property::POSITION: return object.setLocalPosition({n[0], n[1], n[2]});
        case Property::X: return object.setLocalPosition({n[0], position.y, position.z});
        case Property::Y: return object.setLocalPosition({position.x, n[0], position.z});
        case Property::ANGLE: return object.setLocalAngles({angles.x, angles.y, n[0]});
        case Property::ANGLES: return object.setLocalAngles({n[0], n[1], n[2]});
        case Property::SCALE: return object.setLocalScale({n[0], n[1], scale.z});
        case Property::SCALE_X: return object.setLocalScale({n[0], scale.y, scale.z});
        case Property::SCALE_Y: return object.setLocalScale({scale.x, n[0], scale.z});
        case Property::SIZE: at.rect->sizeDelta = {n[0], n[1]}; return;
        case Property::WIDTH: at.rect->sizeDelta.x = n[0]; return;
        case Property::HEIGHT: at.rect->sizeDelta.y = n[0]; return;
        case Property::FILLED: static_cast<Sprite&>(*at.graphic).filled = n[0]; return;
        case Property::COLOUR: at.graphic->colour = {n[0], n[1], n[2], n[3]}; return;
        case Property::ALPHA: (at.fade ? at.fade->alpha : at.graphic->colour.a) = n[0]; return;
        case Property::SPRITE: at.graphic->picture = value.picture; return;
        case Property::ACTIVE: return object.setActive(n[0] != 0);
        case Property::TOUCHES: (at.fade ? at.fade->catchesTouches : at.graphic->catchesTouches) = n[0] != 0; return;
        case Property::COMPONENT: return at.component->setEnabled(n[0] != 0);
        }
    }

    void begin(double time) {
        bind();
        hasBegun = true;
        for (std::size_t i = 0; i < bound.size(); ++i)
            if (bound[i].object) bound[i].before = now(i);
        layers.assign(controller->layers.size(), {});
        const std::uint32_t mine = run;
        for (std::size_t i = 0; i < layers.size() && run == mine; ++i) {
            layers[i] = {.state = controller->layers[i].start, .since = time};
            if (const Clip* clip = clipOf(i)) pose(*clip, 0);
        }
    }

    const Clip* clipOf(std::size_t layer) const {
        const int state = hasBegun ? layers[layer].state : controller->layers[layer].start;
        const int clip = controller->layers[layer].states[state].clip;
        return clip < 0 ? nullptr : &controller->clips[clip];
    }

    bool advance(double time) { // false: nothing will happen until it is told something
        if (!hasBegun) begin(time);
        const std::uint32_t mine = run;
        isTold = false;
        bool isBusy = false;
        std::uint64_t used = 0; // triggers; cleared when every layer has seen them
        for (std::size_t i = 0; i < layers.size() && run == mine; ++i) {
            const Transition* next = choose(i);
            if (next) {
                layers[i] = {.state = next->state, .since = time};
                for (const Condition& condition : next->conditions) used |= std::uint64_t{1} << condition.parameter;
            }
            const bool wasOver = layers[i].isOver;
            play(i, time);
            isBusy = isBusy || next || !wasOver;
        }
        if (run != mine) return isAwake;
        for (std::size_t i = 0; i < parameters.size(); ++i)
            if (used >> i & 1 && controller->parameters[i].isTrigger) parameters[i] = 0;
        return isBusy || isTold;
    }

    const Transition* choose(std::size_t place) const {
        const Level& level = controller->layers[place];
        const Layer& layer = layers[place];
        const State& state = level.states[layer.state];
        const auto find = [&](const std::vector<Transition>& list, bool mayRepeat) -> const Transition* {
            const auto found = std::ranges::find_if(list, [&](const Transition& transition) {
                // A condition that stays true must not begin its own state over and over.
                return (mayRepeat || transition.usesTrigger || transition.state != layer.state) &&
                       std::ranges::all_of(transition.conditions,
                                           [&](const Condition& c) { return c.holds(parameters[c.parameter]); });
            });
            return found == list.end() ? nullptr : &*found;
        };
        if (const Transition* found = find(level.when, false)) return found;
        if (const Transition* found = find(state.when, false)) return found;
        return layer.isOver ? find(state.then, true) : nullptr;
    }

    void play(std::size_t place, double time) {
        Layer& layer = layers[place];
        const Clip* clip = clipOf(place);
        if (layer.isOver) return;
        if (!clip) return static_cast<void>(layer.isOver = true);

        const bool loops = clip->loops && clip->length > 0;
        const double passed = time - layer.since;
        const int round = loops ? static_cast<int>((passed + TOLERANCE) / clip->length) : 0;
        const auto at = static_cast<float>(std::clamp(passed - round * double{clip->length}, 0., double{clip->length}));
        layer.isOver = !loops && passed >= clip->length - TOLERANCE;

        const auto reached = [&](const Call& call) { return layer.round < round || layer.isOver || call.time <= at + TOLERANCE; };
        for (;; ++layer.round, layer.nextCall = 0) {
            for (; layer.nextCall < clip->calls.size() && reached(clip->calls[layer.nextCall]); ++layer.nextCall)
                due.push_back({&animator, this, run, &clip->calls[layer.nextCall].operation});
            if (layer.round >= round) break;
        }
        pose(*clip, layer.isOver ? clip->length : at);
    }

    void pose(const Clip& clip, float time) {
        const std::uint32_t mine = run;
        for (const Track& track : clip.tracks) {
            Bound& at = bound[track.target];
            if (!at.object) continue;
            at.isWritten = true;
            write(track.target, valueAt(track, time));
            if (run != mine) return; // it switched itself off
        }
    }
    Value valueAt(const Track& track, float time) const {
        const auto next = std::ranges::upper_bound(track.keys, time + static_cast<float>(TOLERANCE), {}, &Key::time);
        if (next == track.keys.begin()) return next->value;
        const Key& last = next[-1];
        if (next == track.keys.end() || controller->targets[track.target].property >= Property::SPRITE) return last.value;
        const float share = eased(next->easing, (time - last.time) / (next->time - last.time));
        Value value;
        for (std::size_t i = 0; i < value.numbers.size(); ++i)
            value.numbers[i] = last.value.numbers[i] + (next->value.numbers[i] - last.value.numbers[i]) * share;
        return value;
    }
};

void animators::update() {
    auto& awake = Playback::awake;
    std::erase(awake, nullptr);
    std::ranges::sort(awake, {}, [](Playback* p) { return p->animator.life().birth; });
    const double time = engine().clock.time;
    for (std::size_t i = 0, count = awake.size(); i < count; ++i)
        if (Playback* playback = awake[i]; playback && !playback->advance(time)) playback->sleep();

    auto& due = Playback::due;
    for (std::size_t i = 0; i < due.size(); ++i) {
        const Playback::Due call = due[i];
        if (call.animator && call.playback->run == call.run) call.call->run(*call.animator);
    }
    due.clear();
}

void animators::pose() {
    auto& awake = Playback::awake;
    for (std::size_t i = 0; i < awake.size(); ++i)
        if (awake[i] && !awake[i]->hasBegun) awake[i]->begin(engine().clock.time);
}

bool animators::load(std::string_view path) { return controllerAt(path); }

Animator::Animator() : playback(std::make_unique<Playback>(*this)) {}
Animator::~Animator() = default;

void Animator::describe(Description<Animator>& d) {
    d.field("controller", &Animator::play).operation("setTrigger", &Animator::setTrigger);
    d.operation("resetTrigger", &Animator::resetTrigger);
}

void Animator::setTrigger(std::string_view name) { set(name, 1); }
void Animator::resetTrigger(std::string_view name) { set(name, 0); }
void Animator::set(std::string_view name, int value) {
    if (int* parameter = playback->parameter(name)) *parameter = value;
}

bool Animator::setController(std::string_view path) {
    const Controller* found = controllerAt(path);
    if (found) play(found);
    return found;
}
void Animator::play(const Controller* controller) {
    if (controller == playback->controller) return;
    playback->reset(true);
    playback->bound.clear();
    playback->controller = controller;
    playback->reset(false);
    if (isActive()) playback->wake();
}
std::string_view Animator::controller() const { return playback->controller ? playback->controller->path : std::string_view{}; }

std::string_view Animator::state(std::string_view layer) const {
    if (!playback->controller || !isActive()) return {};
    const auto& layers = playback->controller->layers;
    const int found = indexOf(layers, layer);
    if (found < 0) return {};
    return layers[found].states[playback->hasBegun ? playback->layers[found].state : layers[found].start].name;
}
std::string_view Animator::clip(int layer) const {
    if (!playback->controller || !isActive() || layer < 0 || layer >= std::ssize(playback->controller->layers)) return {};
    const Clip* clip = playback->clipOf(layer);
    return clip ? std::string_view(clip->name) : std::string_view{};
}
void Animator::bind() { playback->bind(); }

void Animator::enabled() {
    if (playback->controller) playback->wake();
}
void Animator::disabled() { playback->reset(!object().isActive()); }
