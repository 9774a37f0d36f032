// Finds the parts of the scene by their class.
#pragma once

#include "engine/object.h"

#include <stdexcept>

template <class T> T& part() { // shown or not
    for (const Object* top : scene::tops())
        if (T* found = top->find<T>()) return *found;
    throw std::logic_error("the scene lacks a part");
}
template <class T> bool isShown() { return part<T>().isActive(); }
