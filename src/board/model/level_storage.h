// Level files: the downloaded ones in the cache folder, as 12.3.bytes for version 3 of level 12, before the built-in ones.
// The newest version of a level is the one that is played; of equal ones the downloaded.
#pragma once

#include "board/model/level_file.h"
#include "core/app_services.h"

class LevelPersistenceManager : public ILevelPersistenceManager {
public:
    explicit LevelPersistenceManager(std::string cachePath) : cachePath(std::move(cachePath)) {}
    void setLevel(const LevelContainerVO& levelContainer) override;
    void setLevel(const LevelVO& level, LevelID levelId, int timestamp) override;
    std::optional<LevelContainerVO> getLevel(LevelID levelId) const override;
    std::vector<int> getVersions(int levelId) const; // that are stored, the newest first
    void remove(LevelID levelId);

private:
    std::string cachePath;
};

class EmbeddedLevelPersistenceManager : public ILevelPersistenceManager {
public:
    EmbeddedLevelPersistenceManager(std::string path, std::unique_ptr<LevelPersistenceManager> downloaded)
        : path(std::move(path)), levelPersistenceManager(std::move(downloaded)) {}
    void setLevel(const LevelContainerVO& container) override { levelPersistenceManager->setLevel(container); }
    void setLevel(const LevelVO& level, LevelID id, int timestamp) override {
        levelPersistenceManager->setLevel(level, id, timestamp);
    }
    std::optional<LevelContainerVO> getLevel(LevelID levelId) const override; // the best that can be played, up to that version

private:
    std::string path;
    std::unique_ptr<LevelPersistenceManager> levelPersistenceManager;
};

class LevelPersistenceMetadata : public ILevelPersistenceMetadata { // downloaded levels; the folder is the only index
public:
    explicit LevelPersistenceMetadata(std::string cachePath) : cachePath(std::move(cachePath)) {}
    LevelID getMaxLevel() const override; // 0, version -1 when there is none
    int getMaxLevelVersion(int levelId) const override;

private:
    std::string cachePath;
};

class EmbeddedLevelsMetadata : public ILevelPersistenceMetadata {
public:
    explicit EmbeddedLevelsMetadata(std::string path) : path(std::move(path)) {}
    LevelID getMaxLevel() const override;
    int getMaxLevelVersion(int levelId) const override;

private:
    std::string path;
};

class GameLevelsMetadata : public ILevelPersistenceMetadata { // both, up to the last level that the game offers
public:
    GameLevelsMetadata(std::unique_ptr<ILevelPersistenceMetadata> embedded, std::unique_ptr<ILevelPersistenceMetadata> downloaded,
                       const IConfigProvider& configProvider)
        : embeddedLevelMetadata(std::move(embedded)),
          downloadedLevelMetadata(std::move(downloaded)),
          configProvider(configProvider) {}
    LevelID getMaxLevel() const override;
    int getMaxLevelVersion(int levelId) const override;

private:
    std::unique_ptr<ILevelPersistenceMetadata> embeddedLevelMetadata, downloadedLevelMetadata;
    const IConfigProvider& configProvider;
};

class CachedLevelLoader : public ILevelLoader {
public:
    explicit CachedLevelLoader(const ILevelPersistenceManager& levels) : levelPersistenseManager(levels) {}
    std::shared_ptr<const LevelVO> load(LevelID levelId) override;

private:
    const ILevelPersistenceManager& levelPersistenseManager;
    // The level read last: it is asked for when its popup opens, ahead of its scene, and at every retry.
    RawJson lastText;
    std::shared_ptr<const LevelVO> lastLevel;
};

namespace LevelVersioningHelper {
std::string getFilenameByIdAndVersion(int id, int version, bool withExtention); // 12.3.txt, or 12.txt for version 0
LevelID parseLevelIDFromFileName(std::string_view filename);                    // 12 and 12.x are version 0
}
