// Draws from the random source of the rules.
#pragma once

#include "engine/services.h"

#include <utility>
#include <vector>

template <class T> const T& anyOf(const std::vector<T>& list) { // which must not be empty
    return list[engine().random.whole(0, static_cast<int>(list.size()))];
}
template <class T> void shuffleList(std::vector<T>& list) {
    for (int left = static_cast<int>(list.size()); left > 1; --left)
        std::swap(list[engine().random.whole(0, left)], list[left - 1]);
}
