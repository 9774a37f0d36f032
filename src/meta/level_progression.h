// Which level comes next.
#pragma once

#include "core/app_services.h"
#include "core/profile_services.h"

class StoredLevelProgression : public ILevelProgression { // wherever the current level is kept
public:
    LevelID getMaxLevel() const override { return metadata.getMaxLevel(); }
    void gotoNextLevel() override { gotoLevel(getCurrentLevel() + 1); }
    void gotoPreviousLevel() override;

protected:
    explicit StoredLevelProgression(const ILevelPersistenceMetadata& metadata) : metadata(metadata) {}
    const ILevelPersistenceMetadata& metadata;

private:
    void gotoLevel(int levelId) { setCurrentLevel(levelId, metadata.getMaxLevelVersion(levelId)); }
};

class LevelProgression : public StoredLevelProgression { // in the player's profile
public:
    LevelProgression(IPlayerPersistenceManager& persistenceManager, const ILevelPersistenceMetadata& metadata)
        : StoredLevelProgression(metadata), persistenceManager(persistenceManager) {}
    LevelID getCurrentLevelId() const override;
    int getCurrentLevel() const override;
    void setCurrentLevel(int levelId, int version) override;

private:
    IPlayerPersistenceManager& persistenceManager;
};

class EditorLevelProgression : public StoredLevelProgression { // in the preferences; --level has one of its own
public:
    explicit EditorLevelProgression(const ILevelPersistenceMetadata& metadata) : StoredLevelProgression(metadata) {}
    LevelID getCurrentLevelId() const override;
    void setCurrentLevel(int levelId, int version) override;
    void gotoNextLevel() override; // no further than the last one
};
