// Memory that has been used before. A driver that draws with the processor keeps textures in the game's own memory, and the
// first use of so much can halt the game for a tenth of a second and more. So another thread does that beforehand.
#pragma once

#include <cstddef>
#include <cstdlib>
#include <memory>

class WarmMemory {
public:
    WarmMemory() = default; // none
    explicit WarmMemory(std::size_t bytes);
    void use() const;                                       // the slow part, by any thread
    template <class Taker> void handTo(const Taker& take) { // which gets it when it asks for that much
        giveBack();
        take();
        keepLittle();
    }
private:
    struct Free {
        void operator()(void* memory) const { std::free(memory); }
    };
    void giveBack();
    static void keepLittle();
    std::unique_ptr<void, Free> memory;
    std::size_t bytes = 0;
};
