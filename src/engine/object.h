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
    Object& object() const;
    bool isActive() const;             // switched on, on an active object
    bool isEnabled() const;            // switched on, whatever its object is
    void setEnabled(bool on);          // its routines go on
    template <class T> T* get() const; // the first T on the same object
    Running start(Routine routine);    // runs at once up to its first wait; ends when the object is deactivated
    template <std::invocable F> Running start(F lambda) { return start(keep(std::move(lambda))); } // keeps what it captured
    void stopRoutines();
    enum Part : std::uint8_t { GRAPHIC = 1, RECT = 2, CANVAS = 4, GROUP = 8, FADE = 16, CLIP = 32, COLLIDER = 64, GRID = 128 };
    std::uint8_t parts = 0; // what drawing has to know of it, without asking for its class each frame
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
    template <class F> static Routine keep(F lambda) { co_await lambda(); }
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
    const std::string& name() const;
    void setName(std::string name);
    bool isActive() const; // itself and everything above it
    bool isActiveItself() const;
    void setActive(bool active); // callbacks run inside this call
    Object* parent() const;
    const std::vector<Object*>& children() const;
    const std::vector<std::unique_ptr<Component>>& components() const; // in the order in which they were added
    void setParent(Object* parent, Keep keep);                         // none: top level
    Vec3 position() const;
    void setPosition(Vec3 position); // in the world; right at any time, also while inactive
    Affine toWorld() const;
    Affine toParent() const;
    Vec3 localPosition() const;
    void setLocalPosition(Vec3 position);
    Vec3 localAngles() const;
    void setLocalAngles(Vec3 angles); // z turns first; 180 about x or y mirrors
    Vec3 localScale() const;
    void setLocalScale(Vec3 scale);
    template <class T> T& add();      // with the companions it needs; on an active object created and enabled at once
    Component* get(Type type) const;  // on this object
    Component* find(Type type) const; // here or below, inactive ones too, root first, then depth first
    template <class T> T* get() const { return dynamic_cast<T*>(get(typeOf<T>())); }
    template <class T> T* find() const { return dynamic_cast<T*>(find(typeOf<T>())); }
    template <class T> std::vector<T*> findAll() const;
    void destroy(float afterSeconds = 0); // at the end of that frame; may be asked twice
    void destroyNow();                    // callbacks run and references end inside this call
    bool isDoomed() const;
    void surviveScenes();
    bool hasTweens() const;
    void stopTweens();     // leaves it where it is
    void completeTweens(); // lands every motion on its end
};
template <class T> T* Component::get() const { return object().template get<T>(); }
namespace scene { // searches here see active objects only
Object* find(std::string_view name);
Component* first(Type type);
template <class T> T* first() { return dynamic_cast<T*>(first(typeOf<T>())); }
void load(std::string name); // takes place after a later frame has been drawn
const std::string& name();
float age(); // seconds since it began
extern Event<void(std::string previous, std::string next)> changed;
}
