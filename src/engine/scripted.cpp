#include "scripted.h"

#include <algorithm>
#include <chrono>
#include <sstream>
#include <utility>

namespace {

template <class V> std::optional<V> find(const std::map<std::string, V>& in, const std::string& key) {
    const auto found = in.find(key);
    return found == in.end() ? std::nullopt : std::optional(found->second);
}

template <class First, class... Rest> std::string line(const First& first, const Rest&... rest) {
    std::ostringstream text;
    text << first;
    ((text << ' ' << rest), ...);
    return text.str();
}

std::string listed(std::string line, const std::map<std::string, std::int64_t>& amounts) {
    for (const auto& [name, amount] : amounts) line += " " + name + "=" + std::to_string(amount);
    return line;
}

}

std::optional<std::string> MemoryFiles::read(const std::string& path) { return find(contents, path); }
void MemoryFiles::write(const std::string& path, std::string bytes) {
    if (!isFull) contents[path] = std::move(bytes);
}

std::vector<std::string> MemoryFiles::list(const std::string& folder) {
    std::vector<std::string> names;
    for (const auto& [path, bytes] : contents)
        if (const std::size_t slash = path.rfind('/'); path.substr(0, slash) == folder) names.push_back(path.substr(slash + 1));
    return names;
}

void MemoryFiles::remove(const std::string& path) {
    if (!isFull) contents.erase(path);
}
void MemoryFiles::move(const std::string& from, const std::string& to) {
    if (auto file = contents.extract(from)) contents[to] = std::move(file.mapped());
}

std::optional<int> MemoryPreferences::number(const std::string& key) { return find(numbers, key); }
std::optional<std::string> MemoryPreferences::text(const std::string& key) { return find(texts, key); }
void MemoryPreferences::set(const std::string& key, int value) {
    texts.erase(key);
    numbers[key] = value;
}
void MemoryPreferences::set(const std::string& key, std::string value) {
    numbers.erase(key);
    texts[key] = std::move(value);
}

void ScriptedHttp::send(Tracked& owner, HttpRequest request, std::function<void(HttpReply)> ended) {
    requests.push_back(request);
    open.push_back({owner.life(), std::move(request), std::move(ended), engine().clock.time, {}});
}

std::optional<HttpReply> ScriptedHttp::replyTo(Exchange& exchange) const {
    if (!server) return answer ? answer(exchange.request) : HttpReply{0, "there is no network", {}, {}};
    if (!exchange.reply) {
        exchange.reply = std::make_shared<std::optional<HttpReply>>();
        server(exchange.request, [reply = exchange.reply](HttpReply came) { *reply = std::move(came); });
    }
    return *exchange.reply;
}

void ScriptedHttp::update() {
    for (std::size_t asked = open.size(); asked > 0; --asked) {
        Exchange exchange = std::move(open.front());
        open.pop_front();
        if (!isAlive(exchange.owner)) continue;
        const auto reply = replyTo(exchange);
        if (reply)
            exchange.ended(*reply);
        else if (engine().clock.time - exchange.sent > exchange.request.timeLimit)
            exchange.ended({0, "the reply takes too long", {}, {}});
        else
            open.push_back(std::move(exchange));
    }
}

bool ScriptedLog::has(std::string_view text) const {
    return std::ranges::any_of(lines, [&](const Line& line) { return line.text.find(text) != std::string::npos; });
}
void ScriptedLog::write(LogLevel level, std::string_view line) {
    lines.push_back({level, std::string(line)});
    written(level, line);
}

std::string MemoryKeyStore::read(const std::string& key) { return isThere ? find(values, key).value_or("") : ""; }
void MemoryKeyStore::write(const std::string& key, std::string value) {
    if (isThere) values[key] = std::move(value);
}

void ScriptedReachability::ping(Tracked& owner, std::string, std::function<void()> answered) {
    if (isUp) waiting.push_back({owner.life(), std::move(answered)});
}
void ScriptedReachability::update() {
    for (const Ping& ping : std::exchange(waiting, {}))
        if (isAlive(ping.owner)) ping.answered();
}

void LocalSocial::initialise(std::function<void()> ended, std::function<void(bool)> shown) {
    isStarted = starts;
    this->shown = std::move(shown);
    if (ended && answers) ended();
}
void LocalSocial::login(std::vector<std::string> permissions, std::function<void()> ended) {
    user = account;
    granted = user.empty() ? std::vector<std::string>() : std::move(permissions);
    if (ended) ended();
}
void LocalSocial::request(std::string, std::function<void(Values)> ended) {
    if (ended) ended(isLoggedIn() ? profile : Values());
}
void LocalSocial::logPurchase(float amount, std::string currency, Values details) {
    details["amount"] = line(amount);
    details["currency"] = std::move(currency);
    purchases.push_back(std::move(details));
}

void LocalAnalytics::progression(std::string status, std::vector<std::string> levels) {
    std::string line = "progression " + status;
    for (const std::string& level : levels) line += " " + level;
    events.push_back(std::move(line));
}
void LocalAnalytics::resource(std::string flow, std::string currency, float amount, std::string itemType, std::string itemId) {
    events.push_back(line("resource", flow, currency, amount, itemType, itemId));
}
void LocalAnalytics::business(std::string currency, int cents, std::string itemType, std::string itemId, std::string cart) {
    events.push_back(line("business", currency, cents, itemType, itemId, cart));
}

std::int64_t LocalOffers::time() {
    return now ? now
               : std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}
void LocalOffers::initialise(std::string store) {
    this->store = std::move(store);
    for (SpecialOffer& offer : std::exchange(offers, {})) announce(std::move(offer));
}
void LocalOffers::announce(SpecialOffer offer) {
    std::erase_if(offers, [&](const SpecialOffer& known) { return known.id == offer.id; });
    offers.push_back(offer);
    (isActivated(offer) ? appeared : scheduled)(offer);
}

void LocalOffers::withdraw(const std::string& id) {
    const auto found = std::ranges::find(offers, id, &SpecialOffer::id);
    if (found == offers.end()) return;
    const SpecialOffer offer = std::move(*found);
    offers.erase(found);
    disappeared(offer);
}

std::optional<SpecialOffer> LocalOffers::offerFor(const std::string& product) {
    const auto found = std::ranges::find(offers, product, &SpecialOffer::product);
    return found == offers.end() ? std::nullopt : std::optional(*found);
}
void LocalOffers::converting(std::map<std::string, std::int64_t> changes, std::string place) {
    events.push_back(listed("converting " + place, changes));
}
void LocalOffers::acquire(std::string currency, std::int64_t number, std::string sku, std::int64_t amount, std::string place) {
    events.push_back(line("acquire", currency, number, sku, amount, place));
}
void LocalOffers::consume(std::string currency, std::int64_t number, std::string sku, std::int64_t amount, std::string place) {
    events.push_back(line("consume", currency, number, sku, amount, place));
}
void LocalOffers::purchased(std::string sku, double price, std::string currency, std::string transaction, std::string) {
    events.push_back(line("purchased", sku, price, currency, transaction));
}
void LocalOffers::profile(std::map<std::string, std::int64_t> holdings) { events.push_back(listed("profile", holdings)); }

ScriptedServices::ScriptedServices() {
    device.screen = device.safeSize = {1366, 1024};
    device.id = "00000000-0000-4000-8000-000000000001";
    device.model = "Tablet", device.name = "Test tablet", device.kind = "Handheld";
    device.system = "Linux 6", device.systemFamily = "Linux";
    device.language = "English", device.locale = "en_US";
    device.appVersion = "1.0.0";
    device.processor = "Test processor", device.graphics = "Test graphics";
    device.memory = 4096, device.graphicsMemory = 1024, device.largestTexture = 4096;
}

Services ScriptedServices::services() {
    return {files, preferences,   http,   device,    log,    keyStore,    reachability,
            urls,  notifications, social, analytics, offers, crashReports};
}
