#include "culture.h"

#include "services.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>

namespace {

struct Marks {
    std::string_view group, decimal;
};
constexpr std::string_view UNBROKEN = "\u00a0"; // a space at which no line ends

Marks marks() {
    constexpr std::string_view DOTS = "de es it nl pt da id tr el ro hr sl vi",
                               SPACES = "fr ru pl sv nb no fi cs sk uk bg hu et lv lt";
    const std::string_view language = std::string_view(engine().device.locale).substr(0, 2);
    if (language.size() < 2) return {",", "."};
    if (DOTS.find(language) != std::string_view::npos) return {".", ","};
    if (SPACES.find(language) != std::string_view::npos) return {UNBROKEN, ","};
    return {",", "."};
}

struct Shape {
    int whole = 1, least = 0, most = 0; // digits before the point; decimals
    bool groups = false;
};

std::string write(double value, Shape shape) {
    std::array<char, 400> buffer{};
    const double step = std::pow(10, shape.most), rounded = std::round(std::abs(value) * step) / step; // halves go up
    const int length = std::snprintf(buffer.data(), buffer.size(), "%.*f", shape.most, std::isfinite(rounded) ? rounded : 0);
    const std::string_view digits(buffer.data(), static_cast<std::size_t>(length));
    const std::size_t point = std::min(digits.find('.'), digits.size());
    std::string whole(digits.substr(0, point)), decimals(digits.substr(std::min(point + 1, digits.size())));
    while (static_cast<int>(decimals.size()) > shape.least && decimals.ends_with('0')) decimals.pop_back();
    const bool isZero = whole.find_first_not_of('0') == std::string::npos && decimals.find_first_not_of('0') == std::string::npos;
    if (static_cast<int>(whole.size()) < shape.whole) whole.insert(0, static_cast<std::size_t>(shape.whole) - whole.size(), '0');
    const auto [group, decimal] = marks();
    if (shape.groups)
        for (std::size_t at = whole.size(); at > 3; at -= 3) whole.insert(at - 3, group);
    if (!decimals.empty()) whole.append(decimal).append(decimals);
    return value < 0 && !isZero ? "-" + whole : whole;
}

constexpr std::string_view DRAWN = "0#,.";

// Latin letters without case and accents, so that neighbours in the alphabet stay neighbours.
std::string plain(std::string_view text) {
    static constexpr std::string_view BASES = "aaaaaaaceeeeiiiidnooooo*ouuuuyts"; // U+00C0 to U+00DF, and U+00E0 to U+00FF alike
    std::string letters;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto byte = static_cast<unsigned char>(text[i]);
        if (byte == 0xC3 && i + 1 < text.size())
            letters += BASES[static_cast<unsigned char>(text[++i]) % 32];
        else
            letters += byte >= 'A' && byte <= 'Z' ? static_cast<char>(byte + 32) : text[i];
    }
    return letters;
}

}

std::string formatNumber(double value, std::string_view format) {
    if (!format.empty() && std::string_view("NFDnfd").find(format[0]) != std::string_view::npos) {
        int digits = -1;
        std::from_chars(format.data() + 1, format.data() + format.size(), digits);
        if (format[0] == 'D' || format[0] == 'd') return write(value, {.whole = std::max(digits, 1)});
        const int decimals = std::clamp(digits < 0 ? 2 : digits, 0, 15);
        return write(value, {.least = decimals, .most = decimals, .groups = format[0] == 'N' || format[0] == 'n'});
    }
    const std::size_t begin = format.find_first_of(DRAWN);
    if (begin == std::string_view::npos) return std::string(format);
    const std::size_t end = std::min(format.find_first_not_of(DRAWN, begin), format.size());
    const std::string_view number = format.substr(begin, end - begin);
    const std::string_view whole = number.substr(0, number.find('.')),
                           decimals = number.substr(std::min(whole.size() + 1, number.size()));
    const auto zeros = [](std::string_view part) { return static_cast<int>(std::ranges::count(part, '0')); };
    const Shape shape{zeros(whole), zeros(decimals), static_cast<int>(decimals.size()),
                      whole.find(',') != std::string_view::npos};
    return std::string(format.substr(0, begin)) + write(value, shape) + std::string(format.substr(end));
}

bool comesBefore(std::string_view a, std::string_view b) {
    const int order = plain(a).compare(plain(b));
    return order ? order < 0 : a < b;
}
