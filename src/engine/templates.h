#pragma once

#include "object.h"

Object* instantiate(std::string_view path, Object* parent = nullptr); // none when there is no such template
Object* instantiate(std::string_view path, Vec3 position, Object* parent = nullptr);
template <class T> class Description { // what data files may say to a component
public:
    template <class Base> Description& is(); // takes over the base's fields and operations
    template <class Companion> Description& needs();
    template <class V, class C> Description& field(std::string_view name, V C::* member);
    template <class C, class... A>
    Description& operation(std::string_view name, void (C::*call)(A...)); // at most one int, float, bool or text
};
template <class T> void registerComponent(std::string_view name); // calls T::describe(Description<T>&)
