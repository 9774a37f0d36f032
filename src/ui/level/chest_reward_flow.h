#pragma once

#include "engine/event.h"

class ILevelHistory;
class SimplePopupManager;
class TopWalletPanel;

class ChestRewardFlow : public Tracked { // after a won level: one gift for each chest that was opened
public:
    ChestRewardFlow(ILevelHistory& levelHistory, SimplePopupManager& popupManager, TopWalletPanel& topPanel)
        : levelHistory(levelHistory), popupManager(popupManager), topPanel(topPanel) {}
    Event<void()> onComplete;
    bool hasReward() const;
    void start();

private:
    void allRewardsShown();
    ILevelHistory& levelHistory;
    SimplePopupManager& popupManager;
    TopWalletPanel& topPanel;
};
