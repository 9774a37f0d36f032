/*
 * Keeps a list of functions and calls them in the order in which they were added, leaving out
 * those whose owner has died. The list is copied when it is to change while somebody else holds
 * it: a call holds it until its end, so listeners may add, remove or clear meanwhile. Dead entries
 * stay until a later `add` sweeps them out.
 */
#pragma once

#include "ref.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

struct Listener {
    std::uint32_t id = 0;
};
struct MethodKey {
    std::array<std::byte, 16> bytes{};
    bool operator==(const MethodKey&) const = default;
};

template <class M> MethodKey keyOf(M method) {
    MethodKey key;
    static_assert(sizeof method <= sizeof key.bytes);
    std::memcpy(key.bytes.data(), &method, sizeof method);
    return key;
}

template <class Signature> class Event; // Event<void(int)> tells; Event<Vec3()> asks, and the last listener answers

template <class R, class... A> class Event<R(A...)> {
public:
    using Call = std::function<R(A...)>;
    Listener add(Call listener) { return add(Life{}, MethodKey{}, std::move(listener)); }
    // `owner` must not be null. A lambda gets the empty key, so `remove` finds it by its Listener
    // only.
    template <class T, class F> Listener add(T* owner, F listener) { // a lambda or &T::method; ends with its owner
        if constexpr (!std::is_member_function_pointer_v<F>)
            return add(lifeOf(*owner), MethodKey{}, std::move(listener));
        else
            return add(lifeOf(*owner), keyOf(listener), [=](A... a) { return (owner->*listener)(std::forward<A>(a)...); });
    }
    template <class T, class M> void remove(T* owner, M method) { // of equal ones the newest
        removeLast([life = lifeOf(*owner), key = keyOf(method)](const Entry& e) { return e.owner == life && e.method == key; });
    }
    void remove(Listener listener) {
        removeLast([=](const Entry& e) { return e.id == listener.id; });
    }
    void set(Call only) {
        clear();
        add(std::move(only));
    }
    void clear() { entries = nullptr; }
    bool isEmpty() const { return !entries || std::ranges::none_of(*entries, &Entry::listens); }
    R operator()(A... arguments) const { // calls those that listened when the call began; without any: R{}
        // Holding the list makes `change` copy it: a listener added meanwhile waits for the next
        // call, one removed meanwhile is still called in this one, and one whose owner dies before
        // its turn is skipped.
        const std::shared_ptr<const Entries> now = entries;
        if constexpr (std::is_void_v<R>) {
            if (now)
                for (const Entry& entry : *now)
                    if (entry.listens()) (*entry.call)(arguments...);
        } else {
            R answer{};
            if (now)
                for (const Entry& entry : *now)
                    if (entry.listens()) answer = (*entry.call)(arguments...);
            return answer;
        }
    }
private:
    struct Entry {
        std::uint32_t id;
        Life owner; // none: it listens until it is removed
        MethodKey method;
        // Shared, so that a copied list calls the same function with the same state.
        std::shared_ptr<const Call> call;
        bool listens() const { return !owner.birth || isAlive(owner); }
    };
    using Entries = std::vector<Entry>;
    Listener add(Life owner, MethodKey method, Call listener) {
        Entries& all = change();
        std::erase_if(all, [](const Entry& entry) { return !entry.listens(); });
        all.push_back({++lastId, owner, method, std::make_shared<const Call>(std::move(listener))});
        return {lastId};
    }
    template <class Fits> void removeLast(Fits fits) {
        if (!entries) return;
        // Counted from the end, 0 being the newest, since an iterator would still point into the
        // old list once `change` has copied it. `change` runs before `entries->end()` is
        // evaluated.
        const auto found = std::find_if(entries->rbegin(), entries->rend(), fits) - entries->rbegin();
        if (found < std::ssize(*entries)) change().erase(entries->end() - 1 - found);
    }
    Entries& change() { // a call in progress, or a copy of this event, keeps the list it has
        if (!entries || entries.use_count() > 1)
            entries = entries ? std::make_shared<Entries>(*entries) : std::make_shared<Entries>();
        return *entries;
    }
    std::shared_ptr<Entries> entries;
    // Not reset by `clear`, so that an old Listener doesn't fit a newer entry; the first is 1, so
    // a default Listener fits none.
    std::uint32_t lastId = 0;
};
