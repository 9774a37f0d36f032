// Puts a level on the screen: waits for the player's data, then joins the level's rules and its screen.
#pragma once

#include "core/types.h"
#include "engine/object.h"

class ChestRewardFlow;
class GameUIManager;
class ILevelController;

class GameManager : public Component {
public:
    GameManager();
    ~GameManager() override;
    static void describe(Description<GameManager>& d);
    Ref<GameUIManager> gameUIManager;
    Ref<Object> uiRoot; // its widgets show the game's data

    // Whoever runs levels by hand clears the first, brings a controller and calls init().
    bool initAtStart = true;
    ILevelController* levelController = nullptr;
    void init();

protected:
    void started() override;

private:
    Routine waitForSession();
    void listenToLevel();
    void listenToScreen();
    void onWinPopupHidingComplete();
    Routine openChests();
    Routine returnToMap();
    Routine untilCoinsLanded();
    std::unique_ptr<ChestRewardFlow> chestRewardFlow;
};

void gotoTransitionScene(); // out of the level, to where the next one waits
