#pragma once

#include "core/server_services.h"
#include "engine/object.h"

#include <optional>

class LevelMap;
class LevelStepsPopup;
class TransitionUIManager;
struct LevelStepsData;
struct RewardItem;

// Opens the lobby once the player is known: the map, the way to the next gift, and the commands of its buttons.
class TransitionSceneManager : public Component, public ILobby {
public:
    static void describe(Description<TransitionSceneManager>& d);
    Ref<TransitionUIManager> uiManager;
    Ref<Object> uiRoot; // its widgets show the game's data
    Ref<LevelStepsPopup> levelStepsPopup;
    Ref<LevelMap> map;

    // What stands above the lobby adds its own popups, data and commands here, each time the lobby opens.
    static inline Event<void(TransitionUIManager&)> entered;

    bool isFree() const override;

protected:
    void started() override { start(initScene()); }

private:
    Routine initScene(); // when the player is known and the levels are there
    Routine signIn();    // where the start, or an upload since, has left something open
    void storeCommands();
    static std::optional<RewardItem> dueReward(); // of the level just won
    void showLevelSteps(const std::optional<RewardItem>& reward);
    void showLevelReward();
    void onAllRewardsShown();
    void onRewardsClosedTooSoon();
    void leaveRewards();
};
