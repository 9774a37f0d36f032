/*
 * Keeps the server's documents as files and their versions in configsVersions. The constructor
 * rebuilds that map from the file names, without opening a file. Storing writes the new file, then
 * updates the map, then removes the other versions; loading takes the version from the map to find
 * the path.
 */
#include "core/config_cache.h"
#include "core/serialised_text.h"
#include "engine/services.h"
#include "engine/text.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr std::string_view CACHE_EXTENSION = ".cache";

bool isLetterOrDigit(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); }
// An underscore must stay out, since readFileName splits at the first one, and so must slashes and
// dots, which could change the folder.
bool isName(std::string_view text) { return !text.empty() && std::ranges::all_of(text, isLetterOrDigit); }

}

ConfigCache::ConfigCache() : cachePath(concat(engine().files.cacheFolder, "/Configs")) {
    for (const std::string& file : engine().files.list(cachePath)) {
        const auto found = readFileName(file);
        if (!found) continue;
        const auto [held, isFirst] = configsVersions.try_emplace(found->name, found->version);
        if (isFirst) continue;
        engine().log.error(concat("[ConfigCache] only one file per config must be present [", cachePath, "/", file, "]"));
        // With economy_7.cache and economy_9.cache both there, 9 is held whichever is listed
        // first. The next store of economy removes what is left over.
        held->second = std::max(held->second, found->version);
    }
}

// From economy_7.cache come economy and 7. The number must fill the whole rest: economy_7x stops
// before the end, economy_ has no digits, and one too large for an int is an error; all three are
// passed over.
std::optional<ConfigCache::FileName> ConfigCache::readFileName(std::string_view file) {
    if (!file.ends_with(CACHE_EXTENSION)) return std::nullopt;
    file.remove_suffix(CACHE_EXTENSION.size());
    const std::size_t line = file.find('_');
    if (line == file.npos || !isName(file.substr(0, line))) return std::nullopt;

    FileName result{std::string(file.substr(0, line))};
    const std::string_view version = file.substr(line + 1);
    const auto [end, error] = std::from_chars(version.data(), version.data() + version.size(), result.version);
    if (error != std::errc{} || end != version.data() + version.size() || result.version < 0) return std::nullopt;
    return result;
}

std::string ConfigCache::pathOf(const std::string& configName, int version) const {
    return concat(cachePath, "/", configName, "_", version, CACHE_EXTENSION);
}

// Versions are not compared: a lower one replaces a higher one too, and the text stored last is
// kept.
void ConfigCache::storeToCache(const std::string& configName, int version, std::string_view configToStore) {
    if (!isName(configName) || version < 0) {
        engine().log.warning(concat("[ConfigCache] a config named [", configName, "] with version ", version, " is not kept"));
        return;
    }
    engine().files.write(pathOf(configName, version), wrapText(configToStore));
    configsVersions[configName] = version;
    for (const std::string& file : engine().files.list(cachePath)) // the old one goes when the new one is safe
        if (const auto found = readFileName(file); found && found->name == configName && found->version != version)
            engine().files.remove(concat(cachePath, "/", file));
}

int ConfigCache::getConfigVersion(std::string_view configName) const {
    const auto found = configsVersions.find(configName);
    return found == configsVersions.end() ? 0 : found->second;
}

std::string ConfigCache::loadFromCache(const std::string& configName) const {
    const auto version = configsVersions.find(configName);
    if (version == configsVersions.end()) {
        engine().log.error(concat("[ConfigCache] config [", configName, "] doesn't exist"));
        return {};
    }
    // The map knows just the file's name, so the file may still be gone or damaged; both end as an
    // empty text.
    const auto bytes = engine().files.read(pathOf(configName, version->second));
    auto text = bytes ? unwrapText(*bytes) : std::nullopt;
    if (!text) engine().log.error(concat("[ConfigCache] can't load [", configName, "]. "));
    return std::move(text).value_or("");
}
