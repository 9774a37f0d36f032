// What the machine does for the game. Real ones in the game, scripted ones (scripted.h) in tests.
#pragma once

#include "event.h"
#include "maths.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Clock {
    float frameTime = 0, scale = 1;
    double time = 0, realTime = 0; // game time stands still at scale 0
    virtual ~Clock() = default;
    virtual std::int64_t utcTicks() const = 0;    // 100 ns since the year 1
    virtual std::int64_t localOffset() const = 0; // likewise, what local time is ahead
    std::int64_t unixTime() const { return utcTicks() / 10'000'000 - 62'135'596'800; }
};

struct Random { // whole: end excluded, an empty range gives low; real: both included
    virtual ~Random() = default;
    virtual int whole(int low, int end) = 0;
    virtual float real(float low, float high) = 0;
    virtual std::uint8_t byte() = 0;
};

struct Files { // whole paths
    struct Fault {
        std::string path, reason;
    };
    std::string dataFolder, cacheFolder;
    virtual ~Files() = default;
    virtual std::optional<std::string> read(const std::string& path) = 0;
    virtual std::vector<std::string> list(const std::string& folder) = 0; // names of the files in it, sorted
    virtual bool has(const std::string& path) = 0;                        // a file, readable or not

    // No change waits for the disk. They reach it in the order of asking, in each of the two folders, and are seen above at once.
    virtual void write(const std::string& path, std::string bytes) = 0; // all or nothing; creates the folders above it
    virtual void remove(const std::string& path) = 0;
    virtual void move(const std::string& from, const std::string& to) = 0; // waits for what comes before
    virtual void finish() = 0; // until the disk has all of the player's data, or takes no more: a paused game may never go on
    virtual std::vector<Fault> takeFaults() = 0; // each is told once; what a full disk can't take is tried again and again
};

struct Preferences { // written to disk by `save`, at pauses and at the end
    virtual ~Preferences() = default;
    virtual std::optional<int> number(const std::string& key) = 0;
    virtual std::optional<std::string> text(const std::string& key) = 0;
    virtual void set(const std::string& key, int value) = 0;
    virtual void set(const std::string& key, std::string value) = 0;
    virtual void save() = 0;
    bool has(const std::string& key) { return number(key) || text(key); }
};

struct HttpRequest {
    std::string method = "POST", address, body, contentType = "application/json";
    float timeLimit = 60;            // seconds for the whole exchange
    std::size_t sizeLimit = 1 << 20; // bytes of the reply
};

struct HttpReply { // status 0: there was no answer, and `error` says why
    int status = 0;
    std::string error, body;
    std::optional<std::string> contentType;
};

struct Http {
    virtual ~Http() = default;
    // Ends in exactly one call, or in none once its owner is gone; never inside `send`.
    virtual void send(Tracked& owner, HttpRequest request, std::function<void(HttpReply)> ended) = 0;
    virtual void update() = 0; // once a frame: moves the exchanges on and hands over those that ended
};

struct Device {
    Vec2 screen, safeFrom, safeSize; // pixels; the safe area from its lower left corner
    Vec2 edge;                       // pixels left of the screen and below it, which stay black; as many are on the other sides
    void fill(Vec2 display);         // as far as the game goes: from 1:1 to 21:9
    Event<void()> resized;           // the window of a desktop
    std::string id;                  // never empty
    std::string model, name, kind;   // kind: Unknown, Handheld, Console or Desktop
    std::string system, systemFamily;
    std::string language; // in English, as "German"
    std::string locale;   // as "de_DE"
    std::string appVersion;
    std::string processor, graphics;
    int processorCount = 1, processorFrequency = 0, memory = 0; // MHz, megabytes
    int graphicsId = 0, graphicsMemory = 0, largestTexture = 0;
};

enum class LogLevel { INFORMATION, WARNING, ERROR };

struct Log {
    Event<void(LogLevel, std::string_view)> written;
    virtual ~Log() = default;
    void info(std::string_view line) { write(LogLevel::INFORMATION, line); }
    void warning(std::string_view line) { write(LogLevel::WARNING, line); }
    void error(std::string_view line) { write(LogLevel::ERROR, line); }
protected:
    virtual void write(LogLevel level, std::string_view line) = 0;
};

// Secure, and outlives a reinstallation if it can. Empty means that it keeps nothing, or that there is no such store. One that is
// only locked has to wait: after an empty answer `Device::id` takes the place of what was kept, and may be a new player's.
struct KeyStore {
    virtual ~KeyStore() = default;
    virtual std::string read(const std::string& key) = 0;
    virtual void write(const std::string& key, std::string value) = 0;
};

struct Reachability {
    virtual ~Reachability() = default;
    virtual bool isReachable(const std::string& host) = 0; // some network that may lead there is up; answers at once
    // Calls back when the host answers, never inside `ping`; a silent host is never heard of again. A host is a number,
    // as 192.0.2.1; with a port behind it, as 127.0.0.1:8080, only a program that listens there counts.
    virtual void ping(Tracked& owner, std::string host, std::function<void()> answered) = 0;
    virtual void update() = 0; // once a frame
};

struct UrlOpener {
    virtual ~UrlOpener() = default;
    virtual void open(const std::string& address) = 0; // web pages and mail
};

// From here on the desktop has stand-ins only (scripted.h, made in desktop.cpp), and real services would join there. All they
// answer has to come on the game's own thread, at once or between two frames, and not after the App has gone.

struct Notification {
    int minutes = 0; // until it shows
    std::string title, text;
};

// They show while the game isn't running, too. Where the player has to permit them, PushNotificationsManager::register_ is the
// place to ask: it is called after the first lost level, and at every start from then on. What is refused is dropped in silence.
struct Notifications {
    virtual ~Notifications() = default;
    virtual void schedule(Notification notification) = 0;
    virtual void cancelAll() = 0;
};

struct Social {
    using Values = std::map<std::string, std::string>;
    virtual ~Social() = default;
    // `shown` hears false while the service's own screens hide the game, which stands still until it hears true: that has to
    // come after a cancelled login, too.
    virtual void initialise(std::function<void()> ended, std::function<void(bool)> shown) = 0;
    virtual bool isInitialised() = 0;
    virtual void reportActivation() = 0;
    virtual void login(std::vector<std::string> permissions, std::function<void()> ended) = 0; // ends once, cancelled or not
    virtual void logout() = 0;
    virtual bool isLoggedIn() = 0;    // still, after a restart too; false once the player has revoked it
    virtual std::string userId() = 0; // empty while logged out
    virtual std::vector<std::string> permissions() = 0;
    virtual void request(std::string path, std::function<void(Values)> ended) = 0;
    virtual void logPurchase(float amount, std::string currency, Values details) = 0;
};

struct Analytics {
    virtual ~Analytics() = default;
    virtual void initialise() = 0;
    virtual void progression(std::string status, std::vector<std::string> levels) = 0; // status: complete or fail
    virtual void resource(std::string flow, std::string currency, float amount, std::string itemType, std::string itemId) = 0;
    virtual void business(std::string currency, int cents, std::string itemType, std::string itemId, std::string cart) = 0;
};

struct SpecialOffer {
    std::string id, product, payload;
    float countFactor = 1;
    std::int64_t startsAt = 0, finishedAt = 0; // Unix time on the service's clock
};

struct Offers {
    Event<void(SpecialOffer)> appeared, disappeared, scheduled;
    virtual ~Offers() = default;
    virtual void initialise(std::string store) = 0;
    virtual std::int64_t time() = 0; // Unix time
    virtual std::optional<SpecialOffer> offerFor(const std::string& product) = 0;
    virtual void converting(std::map<std::string, std::int64_t> changes, std::string place) = 0;
    virtual void acquire(std::string currency, std::int64_t number, std::string sku, std::int64_t amount, std::string place) = 0;
    virtual void consume(std::string currency, std::int64_t number, std::string sku, std::int64_t amount, std::string place) = 0;
    virtual void purchased(std::string sku, double price, std::string currency, std::string transaction, std::string receipt) = 0;
    virtual void profile(std::map<std::string, std::int64_t> holdings) = 0;
    bool isActivated(const SpecialOffer& offer) { return time() >= offer.startsAt; }
    bool isExpired(const SpecialOffer& offer) { return time() >= offer.finishedAt; }
};

struct CrashReports {
    virtual ~CrashReports() = default;
    virtual void start(std::string project, std::string appVersion, std::string user) = 0;
};

struct Services {
    Files& files;
    Preferences& preferences;
    Http& http;
    Device& device;
    Log& log;
    KeyStore& keyStore;
    Reachability& reachability;
    UrlOpener& urls;
    Notifications& notifications;
    Social& social;
    Analytics& analytics;
    Offers& offers;
    CrashReports& crashReports;
};

struct Engine : Services {
    Clock& clock;
    Random& random;
    Random& effectsRandom;
};

Engine& engine();
