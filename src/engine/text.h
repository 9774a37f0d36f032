#pragma once

#include <concepts>
#include <string>
#include <string_view>

// concat("level ", 7, '.', version): texts, characters and whole numbers as one text.
template <class... T> std::string concat(const T&... parts) {
    std::string all;
    const auto add = [&all]<class P>(const P& part) {
        if constexpr (std::convertible_to<P, std::string_view>)
            all += std::string_view(part);
        else if constexpr (std::same_as<P, char>)
            all += part;
        else {
            static_assert(std::integral<P>, "only texts, characters and whole numbers");
            all += std::to_string(part);
        }
    };
    (add(parts), ...);
    return all;
}

inline std::string lowerCase(std::string text) { // of plain letters
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return text;
}
