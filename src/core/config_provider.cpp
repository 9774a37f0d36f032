/*
 * Turns JSON documents into typed records and serves them by name. The providers build on one
 * another: the embedded one reads the built-in documents, the cache one puts newer cached
 * documents in their place, and the manager starts with that result. What the manager's loader
 * brings is checked and written to the cache as text; the records already held stay as they are.
 */
#include "core/config_provider.h"
#include "core/economy_config.h"
#include "core/reward_configs.h"
#include "core/rtba_config.h"
#include "core/shop_configs.h"
#include "engine/fail.h"
#include "engine/json.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/text.h"

#include <algorithm>

namespace {

constexpr std::string_view EMBEDDED_CONFIG_PATH = "Data/Configs/";

// The result says whether the name matched, not whether reading went well. Faults are noted in the
// document, and the record is handed over even then, so the caller must check the document's fault
// before using it.
template <class T> bool readAs(std::string_view name, const JsonValue& from, std::shared_ptr<const BaseConfig>& into) {
    if (name != T::NAME) return false;
    auto config = std::make_shared<T>();
    from.read(*config);
    for (const std::string_view member : T::MAIN_MEMBERS)
        if (const auto found = from.find(member); !found || found->kind() == JsonKind::NONE)
            from.fault(concat(member, " is missing"));
    into = std::move(config);
    return true;
}
template <class... T> struct Documents {
    static constexpr std::array NAMES{T::NAME...};
    static std::shared_ptr<const BaseConfig> read(std::string_view name, const JsonValue& from) {
        std::shared_ptr<const BaseConfig> config;
        // The fold tries the types in order and stops at the first whose NAME matches. Adding a
        // type to Known is what makes its document readable, and also makes it expected among the
        // built-in ones.
        if (!(readAs<T>(name, from, config) || ...))
            engine().log.error(concat("Try to deserialize unknown config with name : ", name,
                                      " Plase add config deserializer to ConfigConverter"));
        return config;
    }
};

// In the order in which the built-in ones are held, and asked for.
using Known = Documents<RewardsConfig, ShopConfig, StarterPackConfig, WeeklyOfferConfig, RtbaConfig, LevelsCompleteConfig,
                        LevelsRtbaConfig, ChestConfig, LevelsConfig, EconomyConfig, InitialInventoryConfig>;

}

// The name is looked up first because it selects the type. The fault is checked a second time
// since Known::read can add some, such as a missing main member, to a text that parsed well.
std::shared_ptr<const BaseConfig> readConfig(std::string_view text) {
    const JsonDocument document(text);
    const auto name = document.root().find("name");
    if (document.fault() || !name) return nullptr;
    auto config = Known::read(name->text(), document.root());
    return document.fault() ? nullptr : config;
}

// Where a document may be absent, ask hasConfig first: an unknown name ends in fail.
std::shared_ptr<const BaseConfig> ConfigProvider::getConfig(std::string_view name) const {
    const auto found = std::ranges::find(configs, name, [](const auto& config) -> std::string_view { return config->name; });
    if (found == configs.end()) fail(concat("The requested config [", name, "] is not present"));
    return *found;
}

// The config must not be null, as its name is read at once. Replacing in place keeps the order of
// the list, and whoever still holds the old record keeps it alive through its own pointer.
void ConfigProvider::setConfig(std::shared_ptr<const BaseConfig> config) {
    const auto held = std::ranges::find(configs, config->name, [](const auto& other) { return other->name; });
    if (held == configs.end())
        configs.push_back(std::move(config));
    else
        *held = std::move(config);
}

bool ConfigProvider::hasConfig(std::string_view name) const {
    return std::ranges::any_of(configs, [&](const auto& config) { return config->name == name; });
}

EmbeddedConfigProvider::EmbeddedConfigProvider() {
    for (const std::string_view name : Known::NAMES) {
        const std::string path = concat(EMBEDDED_CONFIG_PATH, name);
        const std::string text = resources::text(path).value_or("");
        if (auto config = readConfig(text)) {
            setConfig(std::move(config));
            continue;
        }
        engine().log.error(
            concat("[EmbeddedConfigProvider] embedded config [", name,
                   "] is not available. Please select menu windows->match3->configs->Force update Embedded Configs"));
        // readConfig gives no reason for a failure, so the text is parsed again to learn the fault
        // and its line. The expected name is used here, whatever the document calls itself.
        const JsonDocument document(text);
        if (!document.fault()) Known::read(name, document.root());
        if (const auto& fault = document.fault()) engine().log.error(concat(path, ':', fault->line, ": ", fault->text));
    }
}

// Goes through the built-in documents, so a cached one without a built-in counterpart is not used.
// With version 5 built in, a cached 7 is tried, while a cached 5 is not even opened.
CacheConfigProvider::CacheConfigProvider(const ConfigCache& configCache, const IConfigProvider& embeddedConfigProvider) {
    for (const auto& embedded : embeddedConfigProvider.getConfigList()) {
        // One that can't be read gives way to the built-in one.
        const bool isNewer = embedded->version < configCache.getConfigVersion(embedded->name);
        auto cached = isNewer ? readConfig(configCache.loadFromCache(embedded->name)) : nullptr;
        // The file was found by its file name; the name inside could differ, and setConfig would
        // then file the record under that other name and leave this one missing.
        const bool isUsed = cached && cached->name == embedded->name;
        const auto& used = isUsed ? cached : embedded;
        engine().log.info(concat("[CacheConfigProvider] used ", isUsed ? "config from cache" : "embedded config", " : ",
                                 used->name, " version :", used->version));
        setConfig(used);
    }
}

ConfigManager::ConfigManager(std::unique_ptr<IConfigLoader> configLoader, ConfigCache configCache,
                             const IConfigProvider& cacheConfigProvider)
    : configLoader(std::move(configLoader)), configCache(std::move(configCache)) {
    // The records are shared with the other provider, not copied, which works because they are not
    // changed after reading.
    for (const auto& config : cacheConfigProvider.getConfigList()) setConfig(config);
}

// The texts are stored before onInited runs, and it runs even if there were none. The callback
// holds this, so the manager must outlive the loading.
void ConfigManager::init(std::function<void()> onInited) {
    configLoader->loadConfigs(*this, [this, onInited = std::move(onInited)](const auto& rawConfigs) {
        storeConfigsToCache(rawConfigs);
        onInited();
    });
}

void ConfigManager::updateConfigs() {
    configLoader->loadConfigs(*this, [this](const auto& rawConfigs) {
        engine().log.info("[ConfigManager] configs updated");
        storeConfigsToCache(rawConfigs);
    });
}

void ConfigManager::storeConfigsToCache(const std::optional<std::string>& rawConfigs) {
    if (!rawConfigs) return;
    const JsonDocument document(*rawConfigs);
    for (const JsonValue& config : document.root()) {
        BaseConfig header;
        config.read(header);
        // Each document is parsed again by itself, so that a fault in one leaves out that one and
        // the others are still stored.
        const JsonDocument own(config.source());
        // A name that is not known skips this check and is stored unread, as long as its text
        // parses. Without the test, Known::read would log an error for it.
        if (std::ranges::count(Known::NAMES, header.name)) Known::read(header.name, own.root());
        if (const auto fault = own.fault())
            engine().log.error(concat("[ConfigManager] the new config [", header.name, "] is left out: ", fault->text));
        else
            configCache.storeToCache(header.name, header.version, config.source());
    }
}
