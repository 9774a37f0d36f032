// The documents last received from the server, one file each: economy_7.cache.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

class ConfigCache {
public:
    ConfigCache(); // with what the folder holds

    // Only names of letters and digits are kept: the server's word must not lead out of the folder.
    void storeToCache(const std::string& configName, int version, std::string_view configToStore);
    int getConfigVersion(std::string_view configName) const;        // 0: there is none
    std::string loadFromCache(const std::string& configName) const; // empty when there is none, or it is damaged

private:
    struct FileName {
        std::string name;
        int version = 0;
    };
    static std::optional<FileName> readFileName(std::string_view file);
    std::string pathOf(const std::string& configName, int version) const;

    const std::string cachePath;
    std::map<std::string, int, std::less<>> configsVersions;
};
