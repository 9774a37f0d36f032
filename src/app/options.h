#pragma once

#include "engine/run.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct Options {
    std::string scene;        // none: the game's first one
    std::string level;        // a number or a level file to start in
    std::string show;         // an object template to show alone
    std::optional<Vec2> size; // pixels
    std::string data;         // folder for all player data; none: the user's own
    std::string server;       // address of the game server; none: the build's own
    std::optional<std::uint32_t> seed;
    std::string record, replay;
    std::string picture;
    std::vector<std::string> moments;
    std::vector<Tap> taps;
    bool wantsHelp = false;
};
extern const char* const OPTIONS_HELP;

struct BadOption {
    std::string sentence;
};
Options readOptions(const std::vector<std::string>& words); // throws BadOption
Vec2 readSize(const std::string& text);                     // as 1366x1024; likewise
