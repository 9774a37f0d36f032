#include "board/model/level_storage.h"
#include "core/reward_configs.h"
#include "core/serialised_text.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/text.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr std::string_view EXTENSION = ".bytes";

std::optional<int> wholeNumber(std::string_view text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    return number;
}

bool canBePlayed(const LevelContainerVO& container, int version) {
    const auto level = container.data();
    const std::vector<std::string> faults = level ? checkLevel(*level) : std::vector<std::string>{"it can't be read"};
    if (!faults.empty())
        engine().log.error(concat("Version ", version, " of level ", container.level, " is left out: ", faults.front()));
    return faults.empty();
}

std::string fileName(LevelID id) { return concat(id.id, '.', id.version, EXTENSION); }

std::optional<LevelID> readFileName(std::string_view file) { // other names are not ours
    if (!file.ends_with(EXTENSION)) return std::nullopt;
    file.remove_suffix(EXTENSION.size());
    const std::size_t dot = file.find('.');
    if (dot == file.npos) return std::nullopt;
    const auto id = wholeNumber(file.substr(0, dot)), version = wholeNumber(file.substr(dot + 1));
    return id && version ? std::optional(LevelID{*id, *version}) : std::nullopt;
}

std::vector<LevelID> storedLevels(const std::string& cachePath) {
    std::vector<LevelID> levels;
    for (const std::string& file : engine().files.list(cachePath))
        if (const auto id = readFileName(file)) levels.push_back(*id);
    return levels;
}

template <class Container> std::optional<Container> embeddedLevel(const std::string& path, int levelId) {
    const auto bytes = resources::text(concat(path, '/', levelId));
    if (!bytes) return std::nullopt;
    const auto text = unwrapText(*bytes);
    Container container;
    if (text && !readJson(*text, container)) return container;
    engine().log.error(concat("the built-in level ", levelId, " is damaged"));
    return std::nullopt;
}

}

void LevelPersistenceManager::setLevel(const LevelContainerVO& levelContainer) {
    const std::string path = concat(cachePath, '/', fileName({levelContainer.level, levelContainer.version}));
    engine().files.write(path, wrapText(writeJson(levelContainer)));
}

void LevelPersistenceManager::setLevel(const LevelVO& level, LevelID levelId, int timestamp) {
    LevelContainerVO container;
    container.level = levelId.id, container.version = levelId.version, container.timestamp = timestamp;
    container.setData(level);
    setLevel(container);
}

std::optional<LevelContainerVO> LevelPersistenceManager::getLevel(LevelID levelId) const {
    const std::string path = concat(cachePath, '/', fileName(levelId));
    const auto bytes = engine().files.read(path);
    if (!bytes) return std::nullopt;

    const auto text = unwrapText(*bytes);
    if (!text) {
        engine().log.error(concat("[LevelPersistenceManager] can't load [", path, "]. Reason : the file is damaged"));
        return std::nullopt;
    }
    LevelContainerVO container;
    if (const auto fault = readJson(*text, container)) {
        engine().log.error(concat("[LevelPersistenceManager] can't deserialize data from [", path, "]. Reason : ", fault->text));
        return std::nullopt;
    }
    return container;
}

std::vector<int> LevelPersistenceManager::getVersions(int levelId) const {
    std::vector<int> versions;
    for (const LevelID level : storedLevels(cachePath))
        if (level.id == levelId) versions.push_back(level.version);
    std::ranges::sort(versions, std::greater());
    return versions;
}

void LevelPersistenceManager::remove(LevelID levelId) { engine().files.remove(concat(cachePath, '/', fileName(levelId))); }

std::optional<LevelContainerVO> EmbeddedLevelPersistenceManager::getLevel(LevelID levelId) const {
    auto embedded = embeddedLevel<LevelContainerVO>(path, levelId.id);
    for (const int version : levelPersistenceManager->getVersions(levelId.id)) {
        if (version > levelId.version || (embedded && version < embedded->version)) continue;
        auto downloaded = levelPersistenceManager->getLevel({levelId.id, version});
        if (downloaded && canBePlayed(*downloaded, version)) return downloaded;
        levelPersistenceManager->remove({levelId.id, version});
    }
    return embedded;
}

LevelID LevelPersistenceMetadata::getMaxLevel() const {
    LevelID last{0, -1};
    for (const LevelID level : storedLevels(cachePath))
        if (level.id > last.id || (level.id == last.id && level.version > last.version)) last = level;
    return last;
}

int LevelPersistenceMetadata::getMaxLevelVersion(int levelId) const {
    int version = 0;
    for (const LevelID level : storedLevels(cachePath))
        if (level.id == levelId) version = std::max(version, level.version);
    return version;
}

LevelID EmbeddedLevelsMetadata::getMaxLevel() const {
    const std::vector<std::string> names = resources::list(path);
    if (names.empty()) {
        engine().log.error(concat("[EmbeddedLevelsMetadata] can't find assets at path: ", path));
        return {1, 0};
    }
    int last = 1;
    for (const std::string& name : names) last = std::max(last, wholeNumber(name).value_or(0)); // "timestamp" lies there too
    return {last, getMaxLevelVersion(last)};
}

int EmbeddedLevelsMetadata::getMaxLevelVersion(int levelId) const {
    return embeddedLevel<LevelVersionContainerVO>(path, levelId).value_or(LevelVersionContainerVO{}).version;
}

LevelID GameLevelsMetadata::getMaxLevel() const {
    const LevelID embedded = embeddedLevelMetadata->getMaxLevel(), downloaded = downloadedLevelMetadata->getMaxLevel();
    const LevelID last = embedded.id > downloaded.id ? embedded : downloaded;
    const int maxLevel = configProvider.getConfig<LevelsConfig>()->maxLevel;
    return maxLevel >= last.id ? last : LevelID{maxLevel, getMaxLevelVersion(maxLevel)};
}

int GameLevelsMetadata::getMaxLevelVersion(int levelId) const {
    return std::max(downloadedLevelMetadata->getMaxLevelVersion(levelId), embeddedLevelMetadata->getMaxLevelVersion(levelId));
}

std::shared_ptr<const LevelVO> CachedLevelLoader::load(LevelID levelId) {
    auto container = levelPersistenseManager.getLevel(levelId);
    if (!container) return nullptr;
    if (!lastLevel || container->rawData != lastText) {
        lastLevel = container->data();
        lastText = std::move(container->rawData);
    }
    return lastLevel;
}

std::string LevelVersioningHelper::getFilenameByIdAndVersion(int id, int version, bool withExtention) {
    return concat(id, version > 0 ? concat('.', version) : "", withExtention ? ".txt" : "");
}

LevelID LevelVersioningHelper::parseLevelIDFromFileName(std::string_view filename) {
    const std::size_t dot = std::min(filename.find('.'), filename.size());
    const std::string_view rest = filename.substr(std::min(dot + 1, filename.size()));
    return {wholeNumber(filename.substr(0, dot)).value_or(0), wholeNumber(rest.substr(0, rest.find('.'))).value_or(0)};
}
