// RapidJSON stays in json.cpp. A record names its members once:
//     template <class J> void json(J& j) { j("coins", coins); j("drops", drops, OMIT_EMPTY); }
#pragma once

#include <optional>
#include <string>
#include <string_view>

enum JsonRule { ALWAYS, OMIT_EMPTY };
struct RawJson {
    std::string text;
}; // an embedded value, exactly as it was written
struct JsonFault {
    int line = 0;
    std::string text;
};
template <class T>
std::optional<JsonFault> readJson(std::string_view text,
                                  T& into);         // unknown members skipped, missing and null ones keep their value
template <class T> std::string writeJson(T& value); // compact, members in the order of json()
