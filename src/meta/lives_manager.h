// Lives are lost with levels and come back one by one, also while the game is closed.
#pragma once

#include "core/app_services.h"
#include "core/profile_services.h"
#include "engine/ref.h"

#include <cstdint>

struct LivesData;

class LivesManager : public ILivesManager, public Tracked {
public:
    LivesManager(IPlayerPersistenceManager& persistenceManager, int secondsToRegenerateLife,
                 IApplicationActions& applicationActions, const ISceneDataManager& sceneDataManager);
    void start() override;
    void setDefaultValues() override;
    int getLives() const override;
    void removeLife() override;
    void addLife() override;
    void update(float dt) override; // changes of the count are told here
    void onBecameActive() override;
    int getSecondsToNewLife() const override;
    int getUnlimitedLivesSeconds() const override;
    bool hasMaxLives() const override;
    void setLivesToMax() override;
    void setUnlimitedLives(int minutes) override;

private:
    LivesData& data() const;
    void dropRegenerateLivesTimer();
    void onApplicatoinPause();
    void checkPreviousGameExit();
    void calculateDataChangeAtDowntime();
    void calculateRegeneratedLives(std::int64_t now);
    void endUnlimitedLives();

    IPlayerPersistenceManager& persistenceManager;
    const ISceneDataManager& sceneDataManager;
    const int secondsToRegenerateLife;
    double regenerateLivesTimer = 0; // seconds towards the next life; below 0 after the clock was set back
    bool isStarted = false;
    int previousNumberOfLives = 0; // that everybody knows of
    int amountOfLivesBeforeLost = 0;
};
