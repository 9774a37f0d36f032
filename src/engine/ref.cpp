/*
 * Gives each Tracked a slot and a birth number, so that asking whether it lives is one comparison.
 * Slots are used again while births count upwards, so an old Life doesn't match the slot's next
 * holder.
 */
#include "ref.h"

#include <memory>
#include <vector>

namespace {
struct Slots {
    std::vector<std::uint32_t> births, free;
    std::uint32_t last = 0;
    Life take() {
        if (free.empty()) {
            free.push_back(static_cast<std::uint32_t>(births.size()));
            births.push_back(0);
            // Growing may have moved the array, and `isAlive` reads it through this pointer.
            lives::births = births.data();
        }
        const Life fresh{free.back(), ++last};
        free.pop_back();
        births[fresh.slot] = fresh.birth;
        return fresh;
    }
};

Slots& slots() {
    static Slots& all = *std::make_unique<Slots>().release(); // outlives everything that lives until the program ends
    return all;
}
}
constinit const std::uint32_t* lives::births = nullptr;

Tracked::Tracked() : mine(slots().take()) {}
Tracked::~Tracked() { endLife(); }
void Tracked::endLife() {
    // The destructor comes here again after an early end; without this the slot would be freed
    // twice and given to two objects.
    if (!isAlive(mine)) return;
    slots().births[mine.slot] = 0;
    slots().free.push_back(mine.slot);
}
