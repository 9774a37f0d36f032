#pragma once

#include "fail.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <type_traits>

struct Life {
    std::uint32_t slot = 0, birth = 0;
    bool operator==(const Life&) const = default;
};
namespace lives {
extern const std::uint32_t* births; // of who lives in each slot; 0: nobody
}
inline bool isAlive(Life life) { return life.birth && lives::births[life.slot] == life.birth; }

class Tracked { // whatever others may hold while it dies: objects, components, cells, pieces
public:
    Tracked();
    virtual ~Tracked();
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;
    Life life() const { return mine; }
protected:
    void endLife(); // references read as gone from here on, though the memory stays for a while
private:
    const Life mine;
};

template <class T> Life lifeOf(const T& target) {
    if constexpr (std::derived_from<T, Tracked>)
        return static_cast<const Tracked&>(target).life();
    else
        return dynamic_cast<const Tracked&>(target).life();
}

template <class T> class Ref { // reads as none once its target is gone; T may be an interface
public:
    Ref(std::nullptr_t = nullptr) {}
    Ref(T* t) : target(t) {
        if (t) life = lifeOf(*t);
    }
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
    T* get() const { return isAlive(life) ? target : nullptr; }
    T* operator->() const {
        if (!isAlive(life)) fail("something is asked for after its end");
        return target;
    }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return get() != nullptr; }
    bool operator==(std::nullptr_t) const { return !get(); }
    bool operator==(const Ref& other) const { return life == other.life; }           // the same target, dead or alive
    bool operator<(const Ref& other) const { return life.birth < other.life.birth; } // by age: maps keep one order in every run
private:
    T* target = nullptr;
    Life life;
};
