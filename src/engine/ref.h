#pragma once

#include <cassert>
#include <concepts>
#include <cstdint>

struct Life {
    std::uint32_t slot = 0, birth = 0;
    bool operator==(const Life&) const = default;
};
bool isAlive(Life life);
class Tracked { // whatever others may hold while it dies: objects, components, cells, pieces
public:
    Tracked();
    virtual ~Tracked();
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;
    Life life() const { return mine; }
private:
    Life mine;
};
template <class T> class Ref { // reads as none once its target is gone; T may be an interface
public:
    Ref(std::nullptr_t = nullptr) {}
    Ref(T* t) : target(t) {
        if (t) life = dynamic_cast<const Tracked&>(*t).life();
    }
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
    T* get() const { return isAlive(life) ? target : nullptr; }
    T* operator->() const {
        assert(get());
        return target;
    }
    T& operator*() const {
        assert(get());
        return *target;
    }
    explicit operator bool() const { return get() != nullptr; }
    bool operator==(std::nullptr_t) const { return !get(); }
    bool operator==(const Ref& other) const { return life == other.life; }           // the same target, dead or alive
    bool operator<(const Ref& other) const { return life.birth < other.life.birth; } // by age: maps keep one order in every run
private:
    T* target = nullptr;
    Life life;
};
