#pragma once

#include "event.h"
#include "maths.h"
#include "ref.h"
#include "routine.h"

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

class Object;
template <class T> class Description; // templates.h: what data files may say to a component

class Component : public Tracked {
public:
    Component();
    Object& object() const;
    bool isActive() const;                  // switched on, on an active object
    bool isEnabled() const { return isOn; } // switched on, whatever its object is
    void setEnabled(bool on);               // its routines go on
    template <class T> T* get() const;      // the first T on the same object
    Running start(Routine routine);         // runs at once up to its first wait; ends when the object is deactivated
    template <std::invocable F> Running start(F lambda) { return start(keep(std::move(lambda))); } // keeps what it captured
    void stopRoutines();
    enum Part : std::uint8_t { GRAPHIC = 1, RECT = 2, CANVAS = 4, GROUP = 8, FADE = 16, CLIP = 32, COLLIDER = 64, GRID = 128 };
    std::uint8_t parts = 0;      // what drawing has to know of it, without asking for its class each frame
    mutable bool isFresh = true; // switched on, or leapt, since it was last drawn: it doesn't slide there
protected:
    virtual void created() {} // once, at the first activation; the whole template exists
    virtual void enabled() {}
    virtual void started() {} // once, before the first update and the first drawing
    virtual void update(float) {}
    virtual void disabled() {}
    virtual void destroyed() {} // siblings still answer
    virtual void paused(bool) {}
    virtual void quitting() {}
private:
    friend class Object;
    friend struct World;
    template <class F> static Routine keep(F lambda) { co_await lambda(); }
    Object* const owner;
    bool isOn = true;
    bool updates = false; // it has an update()
    bool isCreated = false, isRunning = false, isStarted = false, isLeaving = false, isDestroyed = false;
};

class Placer { // a component that says where its object stands: a widget's rectangle. Asked whenever the place is read
public:
    virtual ~Placer() = default;
    virtual Vec3 place() const = 0; // what localPosition() gives
    virtual void setPlace(Vec3 localPosition) = 0;
    virtual float unit() const { return 1; } // multiplies the object's own scale
};

struct Type { // a component class or interface as a value, where a call can't be a template
    bool (*fits)(const Component&);
    const std::type_info* exact;
};
template <class T> Type typeOf() {
    return {[](const Component& c) { return dynamic_cast<const T*>(&c) != nullptr; }, &typeid(T)};
}
enum class Keep { WORLD, LOCAL }; // which placement stays when the parent changes

class Object final : public Tracked {
public:
    static Object& create(std::string name, Object* parent = nullptr);
    const std::string& name() const { return title; }
    void setName(std::string name) { title = std::move(name); }
    bool isActive() const { return active; } // itself and everything above it
    bool isActiveItself() const { return activeItself; }
    void setActive(bool active); // callbacks run inside this call
    Object* parent() const { return above; }
    const std::vector<Object*>& children() const { return below; }
    void setParent(Object* parent, Keep keep); // none: top level; it becomes the last child
    void setOrder(std::size_t place);          // among its parent's children
    Vec3 position() const;
    void setPosition(Vec3 position); // in the world; right at any time, also while inactive
    Affine toWorld() const { return above ? above->toWorld() * toParent() : toParent(); }
    Affine toParent() const;
    Vec3 localPosition() const { return placer ? placer->place() : place; }
    void setLocalPosition(Vec3 position) { placer ? placer->setPlace(position) : static_cast<void>(place = position); }
    Vec3 localAngles() const { return angles; }
    void setLocalAngles(Vec3 angles); // z turns first; 180 about x or y mirrors
    Vec3 localScale() const { return scale; }
    void setLocalScale(Vec3 scale);
    const std::vector<std::unique_ptr<Component>>& components() const { return all; } // in the order in which they were added
    bool hasParts(int parts) const { return partsOfAll & parts; } // one of its components has one of them (Component::Part)
    template <class T> T& add();      // with the companions it needs; on an active object created and enabled at once
    Component* get(Type type) const;  // on this object
    Component* find(Type type) const; // here or below, inactive ones too, root first, then depth first
    template <class T> T* get() const;
    template <class T> T* find() const;
    template <class T> std::vector<T*> findAll() const;
    void destroy(float afterSeconds = 0); // at the end of that frame; may be asked twice
    void destroyNow();                    // callbacks run and references end inside this call
    bool isDoomed() const;                // it, or what it hangs on, goes at the end of this frame
    void surviveScenes();                 // from now on at top level
    void leap();                          // between two frames it isn't drawn on the way here, and neither is what hangs on it
    bool hasTweens() const;
    void stopTweens();     // leaves it where it is
    void completeTweens(); // lands every motion on its end
private:
    friend struct World;
    explicit Object(std::string name) : title(std::move(name)) {}
    void prepare(const std::type_info& component); // its companions; then the next component made is for this object
    void join(std::unique_ptr<Component> component, bool updates);
    void refreshAxes();
    template <class T, class Visit> bool visit(const Visit& isEnough) const;
    // What every picture asks for comes first: it lies together in memory.
    Object* above = nullptr;
    std::vector<Object*> below;
    std::vector<std::unique_ptr<Component>> all;
    Placer* placer = nullptr;
    std::uint8_t partsOfAll = 0;
    bool activeItself = true, active = false, doomed = false, gone = false, survives = false;
    float xx = 1, xy = 0, yx = 0, yy = 1; // angles and scale as the axes they make
    Vec3 place, angles, scale{1, 1, 1};
    std::string title;
    std::unique_ptr<Object> self; // its own memory, until it is destroyed
};

template <class T> T* Component::get() const { return owner->template get<T>(); }
inline bool Component::isActive() const { return isOn && owner->isActive(); }

namespace scene { // searches here see active objects only
Object* find(std::string_view name);
Component* first(Type type);
template <class T> T* first() { return dynamic_cast<T*>(first(typeOf<T>())); }
// Takes place at the end of the frame, when it has been drawn; in a window as soon as the new scene's pictures are there.
void load(std::string name);
bool isEnding(); // the next one's pictures are on their way: this one moves on, but takes no more touches
// A page of pictures (art/pictures.txt) that the next scene needs beside those its file names, told before that one is loaded.
void addPage(std::string name);
const std::string& name();
// Those without a parent, in the order of their creation; also inactive ones and what survives scenes.
const std::vector<Object*>& tops();
void beginAnew(); // tells that what was seen gives way to a new start in the same scene, and passes into it likewise
int beginnings(); // of scenes so far
extern Event<void(std::string previous, std::string next)> changed;
}

template <class T> T& Object::add() {
    // A class that leaves update() to Component needn't be called each frame. One that hides it has its own.
    constexpr bool KEEPS_UPDATE = requires { requires std::same_as<decltype(&T::update), void (Component::*)(float)>; };
    prepare(typeid(T));
    auto fresh = std::make_unique<T>();
    T& component = *fresh;
    if constexpr (std::derived_from<T, Placer>) placer = &component;
    join(std::move(fresh), !KEEPS_UPDATE);
    return component;
}

template <class T> T* Object::get() const {
    for (const auto& component : all)
        if (T* fitting = dynamic_cast<T*>(component.get())) return fitting;
    return nullptr;
}

template <class T, class Visit> bool Object::visit(const Visit& isEnough) const {
    for (const auto& component : all)
        if (T* fitting = dynamic_cast<T*>(component.get()); fitting && isEnough(fitting)) return true;
    for (const Object* child : below)
        if (child->template visit<T>(isEnough)) return true;
    return false;
}

template <class T> T* Object::find() const {
    T* found = nullptr;
    visit<T>([&](T* fitting) { return found = fitting; });
    return found;
}

template <class T> std::vector<T*> Object::findAll() const {
    std::vector<T*> found;
    visit<T>([&](T* fitting) { return found.push_back(fitting), false; });
    return found;
}
