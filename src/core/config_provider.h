// Where the documents in force come from: built in, kept from an earlier answer of the server, or just received.
#pragma once

#include "core/app_services.h"
#include "core/base_config.h"
#include "core/config_cache.h"

#include <functional>

class ConfigProvider : public IConfigProvider {
public:
    using IConfigProvider::getConfig;
    std::shared_ptr<const BaseConfig> getConfig(std::string_view name) const override;
    void setConfig(std::shared_ptr<const BaseConfig> config) override;
    int getConfigVersion(std::string_view name) const override { return getConfig(name)->version; }
    bool hasConfig(std::string_view name) const override;
    std::vector<std::shared_ptr<const BaseConfig>> getConfigList() const override { return configs; }

private:
    std::vector<std::shared_ptr<const BaseConfig>> configs;
};

class EmbeddedConfigProvider : public ConfigProvider {
public:
    EmbeddedConfigProvider();
};

class CacheConfigProvider : public ConfigProvider { // of each document the newer one
public:
    CacheConfigProvider(const ConfigCache& configCache, const IConfigProvider& embeddedConfigProvider);
};

// Asks the server for newer documents and puts them into the provider at once.
class IConfigLoader {
public:
    // The documents as they came; none when there was no answer.
    using Completion = std::function<void(const std::optional<std::string>& rawConfigs)>;
    virtual ~IConfigLoader() = default;
    virtual void loadConfigs(IConfigProvider& configProvider, Completion onComplete) = 0;
};

class ConfigManager : public ConfigProvider {
public:
    ConfigManager(std::unique_ptr<IConfigLoader> configLoader, ConfigCache configCache,
                  const IConfigProvider& cacheConfigProvider);
    void init(std::function<void()> onInited); // called once the server has answered or failed, perhaps before this returns
    void updateConfigs();                      // whenever a new session of play begins

private:
    void storeConfigsToCache(const std::optional<std::string>& rawConfigs);

    std::unique_ptr<IConfigLoader> configLoader;
    ConfigCache configCache;
};
