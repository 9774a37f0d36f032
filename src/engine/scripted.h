// Services that a test writes the answers for. Nothing here leaves memory, waits or depends on the machine.
#pragma once

#include "services.h"

#include <deque>

struct MemoryFiles : Files {
    std::map<std::string, std::string> contents; // by path
    bool isFull = false;                         // nothing changes any more
    std::vector<Fault> faults;                   // to be told
    MemoryFiles() { dataFolder = "/data", cacheFolder = "/cache"; }
    std::optional<std::string> read(const std::string& path) override;
    std::vector<std::string> list(const std::string& folder) override;
    bool has(const std::string& path) override { return contents.contains(path); }
    void write(const std::string& path, std::string bytes) override;
    void remove(const std::string& path) override;
    void move(const std::string& from, const std::string& to) override;
    void finish() override {}
    std::vector<Fault> takeFaults() override { return std::exchange(faults, {}); }
};

struct MemoryPreferences : Preferences {
    std::map<std::string, int> numbers;
    std::map<std::string, std::string> texts;
    int saves = 0;
    std::optional<int> number(const std::string& key) override;
    std::optional<std::string> text(const std::string& key) override;
    void set(const std::string& key, int value) override;
    void set(const std::string& key, std::string value) override;
    void save() override { ++saves; }
};

struct ScriptedHttp : Http {
    std::vector<HttpRequest> requests; // all, in order
    // Asked for every open exchange at every update; none: no answer yet. Not set: there is no network.
    std::function<std::optional<HttpReply>(const HttpRequest&)> answer;
    // In place of `answer`: hears every request once and replies when it likes.
    std::function<void(const HttpRequest&, std::function<void(HttpReply)> reply)> server;
    void send(Tracked& owner, HttpRequest request, std::function<void(HttpReply)> ended) override;
    void update() override;
private:
    struct Exchange {
        Life owner;
        HttpRequest request;
        std::function<void(HttpReply)> ended;
        double sent = 0;                                 // on the engine's clock
        std::shared_ptr<std::optional<HttpReply>> reply; // of the server; none before it has heard the request
    };
    std::optional<HttpReply> replyTo(Exchange& exchange) const;
    std::deque<Exchange> open;
};

struct ScriptedLog : Log {
    struct Line {
        LogLevel level;
        std::string text;
    };
    std::vector<Line> lines;
    bool has(std::string_view text) const; // in some line
protected:
    void write(LogLevel level, std::string_view line) override;
};

struct MemoryKeyStore : KeyStore {
    std::map<std::string, std::string> values;
    bool isThere = true; // otherwise it reads empty and forgets
    std::string read(const std::string& key) override;
    void write(const std::string& key, std::string value) override;
};

struct ScriptedReachability : Reachability {
    bool isUp = true;
    bool isReachable(const std::string&) override { return isUp; }
    void ping(Tracked& owner, std::string, std::function<void()> answered) override;
    void update() override;
private:
    struct Ping {
        Life owner;
        std::function<void()> answered;
    };
    std::vector<Ping> waiting;
};

struct ScriptedUrlOpener : UrlOpener {
    std::vector<std::string> opened;
    void open(const std::string& address) override { opened.push_back(address); }
};

// The desktop has none of the services below and uses these too.
struct LocalNotifications : Notifications {
    std::vector<Notification> pending;
    void schedule(Notification notification) override { pending.push_back(std::move(notification)); }
    void cancelAll() override { pending.clear(); }
};

struct LocalSocial : Social {
    bool starts = true;  // whether `initialise` succeeds
    bool answers = true; // otherwise it is never heard of again
    std::string account; // who logs in; empty: the player cancels
    Values profile;      // the answer to every request
    std::vector<Values> purchases;
    std::function<void(bool)> shown;
    void initialise(std::function<void()> ended, std::function<void(bool)> shown) override;
    bool isInitialised() override { return isStarted; }
    void reportActivation() override {}
    void login(std::vector<std::string> permissions, std::function<void()> ended) override;
    void logout() override { user.clear(), granted.clear(); }
    bool isLoggedIn() override { return !user.empty(); }
    std::string userId() override { return user; }
    std::vector<std::string> permissions() override { return granted; }
    void request(std::string path, std::function<void(Values)> ended) override;
    void logPurchase(float amount, std::string currency, Values details) override;
private:
    bool isStarted = false;
    std::string user;
    std::vector<std::string> granted;
};

struct LocalAnalytics : Analytics {
    std::vector<std::string> events; // as "resource sink coins 50 inGameBooterPurchase 7.2"
    void initialise() override {}
    void progression(std::string status, std::vector<std::string> levels) override;
    void resource(std::string flow, std::string currency, float amount, std::string itemType, std::string itemId) override;
    void business(std::string currency, int cents, std::string itemType, std::string itemId, std::string cart) override;
};

struct LocalOffers : Offers {
    std::vector<SpecialOffer> offers; // the ones announced
    std::int64_t now = 0;             // 0: the system's time
    std::vector<std::string> events;  // as "profile coins=100 level=7"
    std::string store;
    void announce(SpecialOffer offer); // raises `appeared`, or `scheduled` when it starts later
    void withdraw(const std::string& id);
    void initialise(std::string store) override; // tells at once what it knows already
    std::int64_t time() override;
    std::optional<SpecialOffer> offerFor(const std::string& product) override;
    void converting(std::map<std::string, std::int64_t> changes, std::string place) override;
    void acquire(std::string currency, std::int64_t number, std::string sku, std::int64_t amount, std::string place) override;
    void consume(std::string currency, std::int64_t number, std::string sku, std::int64_t amount, std::string place) override;
    void purchased(std::string sku, double price, std::string currency, std::string transaction, std::string receipt) override;
    void profile(std::map<std::string, std::int64_t> holdings) override;
};

struct LocalCrashReports : CrashReports {
    std::string project;
    void start(std::string project, std::string, std::string) override { this->project = std::move(project); }
};

struct ScriptedServices {
    MemoryFiles files;
    MemoryPreferences preferences;
    ScriptedHttp http;
    Device device; // a tablet of 1366 x 1024
    ScriptedLog log;
    MemoryKeyStore keyStore;
    ScriptedReachability reachability;
    ScriptedUrlOpener urls;
    LocalNotifications notifications;
    LocalSocial social;
    LocalAnalytics analytics;
    LocalOffers offers;
    LocalCrashReports crashReports;
    ScriptedServices();
    Services services();
};
