// Real ones in the game, scripted ones in tests.
#pragma once

#include "maths.h"
#include "ref.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Clock {
    float frameTime = 0, scale = 1;
    double time = 0, realTime = 0;             // game time stands still at scale 0
    virtual std::int64_t utcTicks() const = 0; // 100 ns since the year 1
    virtual std::int64_t localOffset() const = 0;
    std::int64_t unixTime() const { return utcTicks() / 10'000'000 - 62'135'596'800; }
};
struct Random { // whole: end excluded, an empty range gives low; real: both included
    virtual int whole(int low, int end) = 0;
    virtual float real(float low, float high) = 0;
    virtual std::uint8_t byte() = 0;
};
struct Files { // write: all or nothing
    std::string dataFolder, cacheFolder;
    virtual std::optional<std::string> read(std::string path) = 0;
    virtual bool write(std::string path, std::string_view bytes) = 0;
    virtual std::vector<std::string> list(std::string folder) = 0;
    virtual void remove(std::string path) = 0;
};
struct Preferences {
    virtual std::optional<int> number(std::string key) = 0;
    virtual std::optional<std::string> text(std::string key) = 0;
    virtual void set(std::string key, int value) = 0;
    virtual void set(std::string key, std::string value) = 0;
    virtual void save() = 0;
};
struct HttpRequest {
    std::string method = "POST", address, body;
};
struct HttpReply {
    int status = 0;
    std::string error, body;
    std::optional<std::string> contentType;
};
struct Http {
    virtual void send(Tracked& owner, HttpRequest request, std::function<void(HttpReply)> ended) = 0;
}; // one call while the owner lives
struct Device {
    Vec2 screen, safeFrom, safeSize;
    std::string id, model, name, system, language, appVersion;
};
struct Log {
    virtual void info(std::string_view) = 0;
    virtual void warning(std::string_view) = 0;
    virtual void error(std::string_view) = 0;
};
struct Engine {
    Clock& clock;
    Random& random;
    Random& effectsRandom;
    Files& files;
    Preferences& preferences;
    Http& http;
    Device& device;
    Log& log;
};
Engine& engine();
