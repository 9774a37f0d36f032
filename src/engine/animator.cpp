/*
 * Plays state machines of keyed clips on an object and its descendants. Each animator owns a
 * Playback, which joins a shared list of awake ones when it is enabled, gets a controller or is
 * told a parameter. The update lets each of these choose transitions, pose its clips and queue the
 * calls that have come due; the calls run only after all have advanced. A write to an object may
 * switch the animator off in the middle of this, so the loops remember the run number and stop
 * once it has changed.
 */
#include "animator.h"

#include "animator_clips.h"
#include "layout.h"
#include "services.h"
#include "tween.h"

#include <algorithm>
#include <cmath>

using namespace animation;

// The lists run parallel to those of the controller: bound to its targets, parameters to its
// parameters and, once begun, layers to its layers. An index from the controller therefore serves
// for both.
struct Playback {
    struct Bound {
        Ref<Object> object;
        Fade* fade = nullptr; // components live as long as their object
        Graphic* graphic = nullptr;
        Rect* rect = nullptr;
        Component* component = nullptr; // the one that is switched
        Value before;                   // what it was when the animator began
        // Set once a clip has touched the target; reset puts back only those.
        bool isWritten = false;
    };
    struct Layer {
        int state = 0;
        double since = 0;
        int round = 0; // of a loop
        // The first call of this round that has not been queued yet.
        std::size_t nextCall = 0;
        // True at the end of a clip that does not loop, and for a state without a clip. Only then
        // are the state's `then` transitions tried.
        bool isOver = false;
    };
    // A call that waits for the end of the update. The animator must be checked before the
    // playback, which dies with it; a different run means that the playback was reset after the
    // call was queued.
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
        // Leaves null in the place instead of erasing it, so that indices stay valid for a loop
        // that is walking the list. The next update removes the nulls.
        if (isAwake) std::ranges::replace(awake, this, nullptr);
        isAwake = false;
    }
    // Null without a controller, on an inactive animator or for an unknown name: the request is
    // then dropped, not kept for later.
    int* parameter(std::string_view name) {
        if (!controller || !animator.isActive()) return nullptr;
        const int found = indexOf(controller->parameters, name);
        if (found < 0) return nullptr;
        // If this happens during advance, it makes advance return true, so that the update does
        // not put the playback to sleep before the new value has been looked at.
        isTold = true;
        wake();
        return &parameters[found];
    }

    // Back to the state before begin. With putsBack, the targets that clips wrote to get their
    // earlier values again; without it they stay as they are, but their marks are cleared all the
    // same.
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

    // Looks up only the places that have no living object, so it can be called repeatedly and
    // finds children that were added later. A place that is already bound keeps its object.
    void bind() {
        bound.resize(controller ? controller->targets.size() : 0);
        for (std::size_t i = 0; i < bound.size(); ++i)
            if (!bound[i].object) bound[i] = find(controller->targets[i]);
    }
    Bound find(const Target& target) const {
        Object* object = &animator.object();
        for (std::string_view rest = target.path; object && !rest.empty();) {
            // For "body/arm" this is 4: the child "body" is taken and 5 characters are dropped.
            // Without a slash it is the whole length, and the min below keeps remove_prefix within
            // the text. An empty path means the animator's own object.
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
            // All or nothing: without a component it needs, the place stays empty and is skipped,
            // so now and write can use the pointers unchecked.
            if ((draws && !found.fade && !found.graphic) || (fills && !found.graphic) || (sizes && !found.rect) ||
                (target.component && !found.component))
                found = {};
        }
        // The mark is on the controller's target, so the same target is reported once and not at
        // every bind.
        if (!found.object && !std::exchange(target.isMissed, true))
            data::report(target.where + ": \"" + animator.object().name() + "\" has no such object or component");
        return found;
    }

    // Gives the numbers in the layout in which write takes them, so the two switches must change
    // together. The place must be bound.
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
        // Where an object has both, Fade goes before the graphic, in write as well.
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
        // Read first because the setters take whole vectors: ANGLE changes z and has to hand x and
        // y back as they were.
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
        // All values are noted before any layer poses; otherwise a reset would restore what
        // another layer had just written.
        for (std::size_t i = 0; i < bound.size(); ++i)
            if (bound[i].object) bound[i].before = now(i);
        layers.assign(controller->layers.size(), {});
        const std::uint32_t mine = run;
        for (std::size_t i = 0; i < layers.size() && run == mine; ++i) {
            layers[i] = {.state = controller->layers[i].start, .since = time};
            if (const Clip* clip = clipOf(i)) pose(*clip, 0);
        }
    }

    // Before begin, `layers` says nothing about this run, so the controller's start state is used.
    // A negative clip index means a state without one.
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
                // A fresh layer also clears the round, the next call and isOver, so the new clip
                // starts from its beginning.
                layers[i] = {.state = next->state, .since = time};
                // Collects plain parameters too; isTrigger sorts them out below. Conditions on
                // parameters 0 and 3 give 9.
                for (const Condition& condition : next->conditions) used |= std::uint64_t{1} << condition.parameter;
            }
            // Taken before play, so the update in which a clip ends still counts as busy. The
            // playback stays awake for one more, in which choose can try the `then` transitions.
            const bool wasOver = layers[i].isOver;
            play(i, time);
            isBusy = isBusy || next || !wasOver;
        }
        // The reset has already put it to sleep, but it may have been woken again since, and must
        // then stay awake.
        if (run != mine) return isAwake;
        for (std::size_t i = 0; i < parameters.size(); ++i)
            if (used >> i & 1 && controller->parameters[i].isTrigger) parameters[i] = 0;
        return isBusy || isTold;
    }

    // Transitions of the whole machine go before those of the state, and within a list the first
    // match wins, so their order is their priority.
    const Transition* choose(std::size_t place) const {
        const StateMachine& machine = controller->layers[place];
        const Layer& layer = layers[place];
        const State& state = machine.states[layer.state];
        const auto find = [&](const std::vector<Transition>& list, bool mayRepeat) -> const Transition* {
            const auto found = std::ranges::find_if(list, [&](const Transition& transition) {
                // A condition that stays true must not begin its own state over and over.
                return (mayRepeat || transition.usesTrigger || transition.state != layer.state) &&
                       std::ranges::all_of(transition.conditions,
                                           [&](const Condition& c) { return c.holds(parameters[c.parameter], c.value); });
            });
            return found == list.end() ? nullptr : &*found;
        };
        if (const Transition* found = find(machine.when, false)) return found;
        if (const Transition* found = find(state.when, false)) return found;
        // May lead back to the same state, which starts its clip anew.
        return layer.isOver ? find(state.then, true) : nullptr;
    }

    void play(std::size_t place, double time) {
        Layer& layer = layers[place];
        const Clip* clip = clipOf(place);
        if (layer.isOver) return;
        if (!clip) return static_cast<void>(layer.isOver = true);

        const bool loops = clip->loops && clip->length > 0;
        const double passed = time - layer.since;
        // With a length of 2 and 4.5 seconds passed, round is 2 and the time within it 0.5. A
        // frame just short of 4 seconds already counts as round 2 through TOLERANCE; the clamp
        // turns the slightly negative rest into 0.
        const int round = loops ? static_cast<int>((passed + TOLERANCE) / clip->length) : 0;
        const auto at = static_cast<float>(std::clamp(passed - round * double{clip->length}, 0., double{clip->length}));
        layer.isOver = !loops && passed >= clip->length - TOLERANCE;

        const auto reached = [&](const Call& call) { return layer.round < round || layer.isOver || call.time <= at + TOLERANCE; };
        // Goes through every round since the last update, so a long frame loses no calls: from
        // round 0 to 2 it queues the rest of round 0, all of round 1 and then round 2 up to `at`.
        // It stops at the first call not reached, so calls must be in order of time.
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
            // Marked before the write, which may itself cause a reset: that must already know to
            // put this target back.
            at.isWritten = true;
            write(track.target, valueAt(track, time));
            if (run != mine) return; // it switched itself off
        }
    }
    // Holds the first value before the first key and the last value after the last. A track needs
    // at least one key, in order of time.
    Value valueAt(const Track& track, float time) const {
        const auto next = std::ranges::upper_bound(track.keys, time + static_cast<float>(TOLERANCE), {}, &Key::time);
        if (next == track.keys.begin()) return next->value;
        const Key& last = next[-1];
        // Relies on the order of Property: from SPRITE on, values are not blended but hold until
        // the next key.
        if (next == track.keys.end() || controller->targets[track.target].property >= Property::SPRITE) return last.value;
        // `next` lies later than `last`, so the divisor is above 0. Between 10 at second 1 and 20
        // at second 3, second 1.5 gives 0.25 and, without easing, 12.5.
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
    // By age, so that the order does not depend on which playback was woken first.
    std::ranges::sort(awake, {}, [](Playback* p) { return p->animator.life().birth; });
    const double time = engine().clock.time;
    // The count is fixed beforehand: playbacks woken in this loop wait for the next update. An
    // index is used because waking may reallocate the list.
    for (std::size_t i = 0, count = awake.size(); i < count; ++i)
        if (Playback* playback = awake[i]; playback && !playback->advance(time)) playback->sleep();

    auto& due = Playback::due;
    for (std::size_t i = 0; i < due.size(); ++i) {
        // A copy, as the list may grow while calls run. A call that resets an animator also voids
        // what is still queued from its earlier run.
        const Playback::Due call = due[i];
        if (call.animator && call.playback->run == call.run) call.call->run(*call.animator);
    }
    due.clear();
}

// Gives playbacks woken since the update their first pose without advancing them. The size is read
// anew each time, so those woken by this loop are begun too.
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

// A trigger stays set until a transition with a condition on it is taken or the playback is reset.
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

// The first reset puts values back through the old controller's targets, so it must come before
// bound and controller change; the second takes the parameters from the new one. The same
// controller again plays on without a restart.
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
    // An animator that has not begun yet answers with the state it will start in.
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
// If only the component was switched off, the object keeps its present pose; if the object itself
// is inactive, the values from before the animation are put back.
void Animator::disabled() { playback->reset(!object().isActive()); }
