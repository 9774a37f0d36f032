// The names of an enumeration's values as they stand in the code: nameOf(GemColors::RED) is "RED".
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>

namespace names {
constexpr int FIRST = -2, COUNT = 130; // values outside have no name

template <class E, E V> constexpr std::string_view one() {
    constexpr std::string_view all = __PRETTY_FUNCTION__; // ends with "Layer::FLOOR]", or "(Layer)9]" where there is no name
    constexpr std::size_t begin = all.find_last_of(":)") + 1;
    return all[begin] <= '9' ? std::string_view{} : all.substr(begin, all.size() - 1 - begin);
}

template <auto MEMBER> constexpr std::string_view ofMember() { // &Sprite::mode is "mode"
    constexpr std::string_view all = __PRETTY_FUNCTION__;
    constexpr std::size_t begin = all.rfind(':') + 1;
    return all.substr(begin, all.size() - 1 - begin);
}

template <class E> constexpr auto all() {
    return []<int... I>(std::integer_sequence<int, I...>) {
        return std::array<std::string_view, sizeof...(I)>{one<E, static_cast<E>(I + FIRST)>()...};
    }(std::make_integer_sequence<int, COUNT>());
}

template <class E> inline constexpr auto ALL = all<E>();
}

// Where data files have names of their own for the values 0, 1, 2 ..., specialise this beside the enumeration.
template <class E> inline constexpr std::array<std::string_view, 0> DATA_NAMES{};

template <class E> constexpr std::string_view nameOf(E value) {
    const std::int64_t place = std::int64_t{static_cast<int>(value)} - names::FIRST; // a value may come from a server
    return place < 0 || place >= names::COUNT ? std::string_view{} : names::ALL<E>[static_cast<std::size_t>(place)];
}

// 0, 1, 2 ... up to the first that has no name
template <class E>
inline constexpr auto VALUES = [] {
    constexpr std::size_t COUNT = [] {
        std::size_t value = 0;
        while (!nameOf(static_cast<E>(value)).empty()) ++value;
        return value;
    }();
    std::array<E, COUNT> all{};
    for (std::size_t value = 0; value < COUNT; ++value) all[value] = static_cast<E>(value);
    return all;
}();

template <class E> constexpr std::optional<E> valueOf(std::string_view name) {
    for (int i = 0; i < names::COUNT && !name.empty(); ++i)
        if (names::ALL<E>[i] == name) return static_cast<E>(i + names::FIRST);
    return std::nullopt;
}
