/*
 * Hands out the gifts of a won level one chest at a time. start() takes a chest off the level's
 * counter and shows its reward; closing that popup applies the reward, stores the lower count with
 * the player and starts again while chests are left. The upload and onComplete come once, after
 * the last.
 */
#include "ui/level/chest_reward_flow.h"

#include "board/model/level_history.h"
#include "core/app_services.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "ui/popups/popup_managers.h"
#include "ui/popups/show_rewards_popup.h"
#include "ui/wallet/top_wallet_panel.h"

namespace {
int chestReward() { return service<IConfigProvider>().getConfig<ChestConfig>()->rewardId; }
}

bool ChestRewardFlow::hasReward() const { return levelHistory.chestCounter > 0; }

void ChestRewardFlow::start() {
    topPanel.object().setActive(false);
    --levelHistory.chestCounter;
    auto* popup = popupManager.showPopup<ShowRewardsPopup>();
    popup->closeCallback.add(this, &ChestRewardFlow::allRewardsShown); // it closes at once when there is nothing to show
    popup->show(service<IRewardManager>().getRewardById(chestReward()));
}

void ChestRewardFlow::allRewardsShown() {
    service<IRewardManager>().applyReward(chestReward());
    service<IPlayerPersistenceManager>().player()->setChestsToOpen(levelHistory.chestCounter);
    // start() adds this callback again for the next chest, so the old one has to go first.
    popupManager.object().find<ShowRewardsPopup>()->closeCallback.remove(this, &ChestRewardFlow::allRewardsShown);
    if (hasReward()) return start();
    GameSession::Instance()->uploadUserData(); // what the server has still counts them as closed
    onComplete();
}
