#include "object.h"

#include "frame.h"
#include "pages.h"
#include "services.h"
#include "templates.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <span>

namespace {
constexpr float RADIANS = std::numbers::pi_v<float> / 180;
float cosine(float degrees) { return degrees == 0 ? 1 : std::cos(degrees * RADIANS); }
}

Event<void(std::string, std::string)> scene::changed;

struct World {
    using Objects = std::span<Object* const>;
    using Components = std::vector<Component*>;
    struct Doomed {
        Ref<Object> object;
        double due;
    };
    std::vector<Object*> top;
    std::vector<std::unique_ptr<Object>> dead; // destroyed, but something of them may still be running
    Components updated;                        // in the order in which they were created
    Components toStart;
    std::vector<Doomed> doomed;
    Object* addsTo = nullptr;
    std::string scene;
    std::optional<std::string> nextScene;
    std::vector<std::string> pages, addedPages; // of pictures: what the scene needs, what the next one was told to need
    bool waitsForPages = false, havePagesArrived = false;
    int beginnings = 0;

    // Activation

    static bool shouldBeActive(const Object& o) { return o.activeItself && !o.gone && (!o.above || o.above->active); }
    static void setFlags(Object& object) {
        object.active = shouldBeActive(object);
        for (Object* child : object.below)
            if (child->active != shouldBeActive(*child)) setFlags(*child);
    }
    template <class Visit> static void forAll(Objects roots, const Visit& visit) { // root first, then depth first
        for (Object* root : roots) {
            visit(*root);
            forAll(root->below, visit);
        }
    }
    template <class Fits> static Components gather(Objects roots, const Fits& fits) {
        Components found;
        forAll(roots, [&](Object& object) {
            for (const auto& component : object.all)
                if (fits(*component)) found.push_back(component.get());
        });
        return found;
    }
    static bool isRunning(const Component& component) { return component.isRunning; }
    void refresh(Object& root) { // after its own flag or what it hangs on has changed
        if (shouldBeActive(root) == root.active) return;
        Object* const one = &root;
        setFlags(root);
        root.active ? wake({&one, 1}) : disable(gather({&one, 1}, isRunning));
    }
    void wake(Objects roots) {
        const Components woken = gather(roots, [](const Component& component) { return component.owner->active; });
        for (Component* component : woken) create(*component);
        for (Component* component : woken) enable(*component);
    }
    void disable(const Components& leaving) {
        for (Component* component : leaving) component->isLeaving = true;
        routines::markInactive();
        for (Component* component : leaving) leave(*component);
        routines::stopMarked();
    }
    static void leave(Component& component) {
        if (!std::exchange(component.isLeaving, false)) return;
        component.isRunning = false;
        component.disabled();
    }
    void create(Component& component) {
        if (component.isCreated || !component.owner->active) return;
        component.isCreated = true;
        if (component.updates) updated.push_back(&component);
        component.created();
    }
    void enable(Component& component) {
        if (!component.isActive()) return;
        leave(component); // it was off and on again before it heard of it
        if (component.isRunning || !component.isActive()) return;
        component.isRunning = component.isFresh = true;
        if (!component.isStarted) toStart.push_back(&component);
        component.enabled();
    }

    // The frame

    static void start(Component& component) {
        if (component.isStarted || !component.isRunning) return;
        component.isStarted = true;
        component.started();
    }
    bool startAll() {
        for (std::size_t i = 0; i < toStart.size(); ++i) start(*toStart[i]); // it grows meanwhile
        const bool wereThere = !toStart.empty();
        toStart.clear();
        return wereThere;
    }
    void update(float seconds) {
        const std::size_t count = updated.size();
        startAll();
        for (std::size_t i = 0; i < count; ++i)
            if (Component& component = *updated[i]; component.isRunning) {
                start(component);
                if (component.isRunning) component.update(seconds);
            }
    }

    // The end of objects

    void destroy(Objects roots) {
        for (Object* root : roots) root->gone = root->doomed = true;
        for (Object* root : roots) setFlags(*root);
        disable(gather(roots, isRunning));
        const auto isLeft = [](const Component& component) { return component.isCreated && !component.isDestroyed; };
        for (Components left = gather(roots, isLeft); !left.empty(); left = gather(roots, isLeft)) // callbacks may add more
            for (Component* component : left)
                if (!component->owner->active && !std::exchange(component->isDestroyed, true)) component->destroyed();
        for (Object* root : roots) std::erase(root->above ? root->above->below : top, root);
        forAll(roots, [&](Object& object) {
            for (const auto& component : object.all) component->endLife();
            object.endLife();
            dead.push_back(std::move(object.self));
        });
    }
    void removeDoomed() {
        const double now = engine().clock.time + TIME_TOLERANCE;
        for (std::size_t i = 0; i < doomed.size(); ++i) // it grows meanwhile
            if (doomed[i].due <= now && doomed[i].object) doomed[i].object->destroyNow();
        std::erase_if(doomed, [](const Doomed& one) { return !one.object; });
    }
    void free() {
        while (!dead.empty()) { // what goes may destroy others
            const std::vector<std::unique_ptr<Object>> going = std::exchange(dead, {});
            for (Components* list : {&updated, &toStart})
                std::erase_if(*list, [](const Component* component) { return !isAlive(component->life()); });
        }
    }

    // Scenes

    void changeScene() {
        if (!nextScene || (isWaiting() && !havePagesArrived)) return;
        pages = pagesOfNext();
        addedPages.clear();
        std::string previous = std::exchange(scene, *std::exchange(nextScene, std::nullopt));
        endScene();
        ++beginnings;
        const std::string next = scene;
        const std::vector<Object*> fresh = templates::buildScene(next);
        for (Object* object : fresh) object->activeItself = true;
        for (Object* object : fresh) setFlags(*object);
        wake(fresh);
        scene::changed(std::move(previous), next);
    }
    bool isWaiting() const { return nextScene && waitsForPages && !scene.empty(); } // the first one has nothing to wait behind
    std::vector<std::string> pagesOfNext() const {
        std::vector<std::string> all = addedPages;
        if (nextScene) std::ranges::copy(templates::pagesOfScene(*nextScene), std::back_inserter(all));
        return all;
    }
    void endScene() {
        for (;;) { // what ends may leave something behind
            std::vector<Object*> old;
            std::ranges::copy_if(top, std::back_inserter(old), [](const Object* object) { return !object->survives; });
            if (old.empty()) return;
            destroy(old);
        }
    }
    template <class Call> void tellRunning(const Call& call) const {
        for (Component* component : gather(top, isRunning))
            if (component->isRunning) call(*component);
    }
    void tellPaused(bool paused) {
        tellRunning([=](Component& component) { component.paused(paused); });
    }
    void end() {
        tellRunning([](Component& component) { component.quitting(); });
        endScene();
        for (Object* object : top) object->survives = false;
        endScene();
        doomed.clear();
        nextScene.reset();
        scene.clear();
        pages.clear(), addedPages.clear();
        waitsForPages = havePagesArrived = false;
        scene::changed.clear();
    }

    static bool isSeen(const Object& object) { return object.active && !object.doomed; }
    template <class Fits> static auto search(const std::vector<Object*>& in, const Fits& fits) -> decltype(fits(*in[0])) {
        for (Object* object : in)
            if (isSeen(*object)) {
                if (auto found = fits(*object)) return found;
                if (auto found = search(object->below, fits)) return found;
            }
        return nullptr;
    }
};
namespace {
World world;
}

bool objects::start() { return world.startAll(); }
void objects::update(float seconds) { world.update(seconds); }
void objects::removeDoomed() { world.removeDoomed(); }
void objects::changeScene() { world.changeScene(); }
void objects::awaitPages() { world.waitsForPages = true; }
void objects::pagesArrived() { world.havePagesArrived = true; }
bool scene::isEnding() { return world.isWaiting(); }
std::vector<std::string> objects::neededPages() { return world.isWaiting() ? world.pagesOfNext() : world.pages; }
void objects::free() { world.free(); }
void objects::tellPaused(bool paused) { world.tellPaused(paused); }
void objects::end() { world.end(); }

Object* scene::find(std::string_view name) {
    return World::search(world.top, [&](Object& object) { return object.name() == name ? &object : nullptr; });
}
Component* scene::first(Type type) {
    return World::search(world.top, [&](Object& object) { return object.get(type); });
}
void scene::load(std::string name) {
    world.nextScene = std::move(name);
    world.havePagesArrived = false;
}
void scene::addPage(std::string name) {
    if (pages::named(name).empty()) return engine().log.error("There is no page of pictures called " + name + '.');
    world.addedPages.push_back(std::move(name));
}
const std::string& scene::name() { return world.scene; }
const std::vector<Object*>& scene::tops() { return world.top; }
void scene::beginAnew() { ++world.beginnings; }
int scene::beginnings() { return world.beginnings; }

Component::Component() : owner(std::exchange(world.addsTo, nullptr)) {
    if (!owner) fail("a component is made by Object::add");
}
Object& Component::object() const { return *owner; }

void Component::setEnabled(bool on) {
    if (on == isOn) return;
    isOn = on;
    if (on && isCreated)
        world.enable(*this);
    else if (isRunning) {
        isLeaving = true;
        World::leave(*this);
    }
}

Running Component::start(Routine routine) {
    Running running;
    if (owner->isActive())
        running.id = routines::start(*this, std::move(routine));
    else
        engine().log.warning("Nothing starts on \"" + owner->name() + "\" while it is inactive.");
    return running;
}

void Component::stopRoutines() { routines::stop(*this); }

Object& Object::create(std::string name, Object* parent) {
    std::unique_ptr<Object> fresh(new Object(std::move(name)));
    Object& object = *fresh;
    object.self = std::move(fresh);
    object.above = parent;
    (parent ? parent->below : world.top).push_back(&object);
    object.active = World::shouldBeActive(object);
    return object;
}

void Object::prepare(const std::type_info& component) {
    templates::addCompanions(*this, component);
    world.addsTo = this;
}

void Object::join(std::unique_ptr<Component> fresh, bool updates) {
    Component& component = *fresh;
    component.updates = updates;
    partsOfAll |= component.parts;
    all.push_back(std::move(fresh));
    world.create(component);
    world.enable(component);
}

void Object::setActive(bool on) {
    if (on == activeItself) return;
    activeItself = on;
    world.refresh(*this);
}

void Object::setOrder(std::size_t place) {
    std::vector<Object*>& all = above ? above->below : world.top;
    const auto now = std::ranges::find(all, this),
               to = all.begin() + static_cast<std::ptrdiff_t>(std::min(place, all.size() - 1));
    now < to ? std::rotate(now, now + 1, to + 1) : std::rotate(to, now, now + 1);
}

void Object::setParent(Object* parent, Keep keep) {
    if (parent == above) return;
    for (const Object* o = parent; o; o = o->above)
        if (o == this) fail("\"" + title + "\" can't hang on something below itself");
    const Vec3 at = position();
    const Affine before = above ? above->toWorld() : Affine{}, after = parent ? parent->toWorld() : Affine{};
    std::erase(above ? above->below : world.top, this);
    above = parent;
    (parent ? parent->below : world.top).push_back(this);
    if (keep == Keep::WORLD) {
        if (before.xx != after.xx || before.xy != after.xy || before.yx != after.yx || before.yy != after.yy) {
            // What is left when the new parent's axes are taken out, read as a turn and a scale; mirroring angles stay.
            Affine axes = after.inverse() * before * Affine{xx, xy, yx, yy, {}};
            const float mirrorX = cosine(angles.y), mirrorY = cosine(angles.x);
            if (mirrorX != 0 && mirrorY != 0) axes = Affine{1 / mirrorX, 0, 0, 1 / mirrorY, {}} * axes;
            const float side = scale.x < 0 ? -1 : 1, length = std::hypot(axes.xx, axes.xy);
            scale.x = side * length;
            scale.y = length == 0 ? std::hypot(axes.yx, axes.yy) : side * (axes.xx * axes.yy - axes.xy * axes.yx) / length;
            if (length != 0) angles.z = std::atan2(side * axes.xy, side * axes.xx) / RADIANS;
            refreshAxes();
        }
        setPosition(at);
    }
    world.refresh(*this);
}

Affine Object::toParent() const {
    const Vec3 at = localPosition();
    if (!placer) return {xx, xy, yx, yy, {at.x, at.y}};
    const float unit = placer->unit();
    return {xx * unit, xy * unit, yx * unit, yy * unit, {at.x, at.y}};
}

Vec3 Object::position() const {
    Vec3 at = localPosition();
    if (!above) return at;
    const Vec2 flat = above->toWorld()({at.x, at.y});
    for (const Object* o = above; o; o = o->above) at.z += o->localPosition().z;
    return {flat.x, flat.y, at.z};
}

void Object::setPosition(Vec3 position) {
    if (!above) return setLocalPosition(position);
    const Vec2 flat = above->toWorld().inverse()({position.x, position.y});
    for (const Object* o = above; o; o = o->above) position.z -= o->localPosition().z;
    setLocalPosition({flat.x, flat.y, position.z});
}

void Object::setLocalAngles(Vec3 turned) {
    angles = turned;
    refreshAxes();
}
void Object::setLocalScale(Vec3 scaled) {
    scale = scaled;
    refreshAxes();
}

void Object::refreshAxes() {
    const float c = cosine(angles.z), s = angles.z == 0 ? 0 : std::sin(angles.z * RADIANS);
    const float mirrorX = cosine(angles.y), mirrorY = cosine(angles.x);
    xx = c * scale.x * mirrorX, xy = s * scale.x * mirrorY;
    yx = -s * scale.y * mirrorX, yy = c * scale.y * mirrorY;
}

Component* Object::get(Type type) const {
    const auto found = std::ranges::find_if(all, [&](const auto& component) { return type.fits(*component); });
    return found == all.end() ? nullptr : found->get();
}

Component* Object::find(Type type) const {
    if (Component* here = get(type)) return here;
    for (const Object* child : below)
        if (Component* found = child->find(type)) return found;
    return nullptr;
}

void Object::destroy(float afterSeconds) {
    if (afterSeconds <= 0) doomed = true;
    world.doomed.push_back({this, afterSeconds <= 0 ? 0 : engine().clock.time + double{afterSeconds}});
}
void Object::destroyNow() {
    if (gone) return;
    Object* self = this;
    world.destroy({&self, 1});
}
bool Object::isDoomed() const { return doomed || (above && above->isDoomed()); }
void Object::surviveScenes() {
    survives = true;
    setParent(nullptr, Keep::WORLD);
}

void Object::leap() {
    Object* const one = this;
    World::forAll({&one, 1}, [](Object& object) {
        for (const auto& component : object.all) component->isFresh = true;
    });
}

bool Object::hasTweens() const { return tweens::move(*this); }
void Object::stopTweens() { tweens::stop(*this); }
void Object::completeTweens() { tweens::complete(*this); }
