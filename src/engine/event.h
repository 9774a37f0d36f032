#pragma once

#include "ref.h"

#include <array>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

struct Listener {
    std::uint32_t id = 0;
};
struct MethodKey {
    std::array<std::byte, 16> bytes{};
    bool operator==(const MethodKey&) const = default;
};
template <class M> MethodKey keyOf(M method) {
    MethodKey key;
    std::memcpy(key.bytes.data(), &method, sizeof method);
    return key;
}
template <class Signature> class Event; // Event<void(int)> tells; Event<Vec3()> asks, and the last listener answers
template <class R, class... A> class Event<R(A...)> {
public:
    Event();
    Listener add(std::function<R(A...)> listener) { return add(Life{}, MethodKey{}, std::move(listener)); }
    template <class T, class F> Listener add(T* owner, F listener) { // a lambda or &T::method; ends with its owner
        if constexpr (!std::is_member_function_pointer_v<F>)
            return add(owner->life(), MethodKey{}, listener);
        else
            return add(owner->life(), keyOf(listener), [=](A... a) { return (owner->*listener)(std::forward<A>(a)...); });
    }
    template <class T, class M> void remove(T* owner, M method) {
        remove(owner->life(), keyOf(method));
    } // of equal ones the newest
    void remove(Listener listener);
    void set(std::function<R(A...)> only) {
        clear();
        add(std::move(only));
    }
    void clear();
    bool isEmpty() const;
    R operator()(A... arguments) const; // calls those that listened when the call began; without any: R{}
private:
    Listener add(Life owner, MethodKey method, std::function<R(A...)> listener);
    void remove(Life owner, MethodKey method);
    struct List;
    std::shared_ptr<const List> listeners; // replaced by every change, so a call in progress keeps its own
};
