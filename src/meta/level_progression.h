// Which level comes next.
#pragma once

#include "core/app_services.h"
#include "core/profile_services.h"

class LevelProgression : public ILevelProgression { // in the player's profile
public:
    LevelProgression(IPlayerPersistenceManager& persistenceManager, const ILevelPersistenceMetadata& metadata)
        : persistenceManager(persistenceManager), metadata(metadata) {}
    LevelID getCurrentLevelId() const override;
    void setCurrentLevel(int levelId, int version) override;
    LevelID getMaxLevel() const override { return metadata.getMaxLevel(); }
    void gotoNextLevel() override { gotoLevel(getCurrentLevelId().id + 1); }
    void gotoPreviousLevel() override;

private:
    void gotoLevel(int levelId) { setCurrentLevel(levelId, metadata.getMaxLevelVersion(levelId)); }

    IPlayerPersistenceManager& persistenceManager;
    const ILevelPersistenceMetadata& metadata;
};

class EditorLevelProgression : public ILevelProgression { // in the preferences, for those who try out levels
public:
    explicit EditorLevelProgression(const ILevelPersistenceMetadata& metadata) : metadata(metadata) {}
    LevelID getCurrentLevelId() const override;
    void setCurrentLevel(int levelId, int version) override;
    LevelID getMaxLevel() const override { return metadata.getMaxLevel(); }
    void gotoNextLevel() override;
    void gotoPreviousLevel() override;

private:
    void gotoLevel(int levelId) { setCurrentLevel(levelId, metadata.getMaxLevelVersion(levelId)); }

    const ILevelPersistenceMetadata& metadata;
};
