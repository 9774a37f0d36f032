/*
 * Turns a reward into the list of items that a view shows, each with an icon number, a count and a
 * picture. The constructor goes through the kinds of reward one by one, and addRewardItem drops
 * those of which there are none. The order of the calls is therefore the order of the list, while
 * the icon number only picks the picture.
 */
#include "ui/popups/reward_context.h"

#include "core/reward_configs.h"
#include "core/types.h"
#include "engine/names.h"
#include "engine/resources.h"

#include <array>

namespace {

// The position is the icon number, so an entry moved here without its RewardIcons value would show
// the wrong picture.
constexpr std::array<std::string_view, 11> REWARDS_TO_SHOW{// pictures by RewardIcons
                                                           "View/Textures/GameField/Entities/entity_23",
                                                           "View/Textures/GameField/Entities/entity_21",
                                                           "View/Textures/GameField/Entities/entity_24",
                                                           "View/Textures/GameField/Entities/entity_25",
                                                           "View/Textures/UI/Game Scene Right Panel/InGameBoosters/dice",
                                                           "View/Textures/UI/Game Scene Right Panel/InGameBoosters/hammer",
                                                           "View/Textures/UI/Game Scene Right Panel/InGameBoosters/firework",
                                                           "View/Textures/UI/Game Scene Right Panel/InGameBoosters/train",
                                                           "View/Textures/UI/Separate Images/coin_icon",
                                                           "View/Textures/UI/Popups/heart/heart_restore",
                                                           "View/Textures/UI/Popups/heart/heart_unlimited"};
// Here 4 + 4 + 3 = 11, the last three being coins, restored lives and unlimited lives. Only the
// number is checked, not the order.
static_assert(REWARDS_TO_SHOW.size() == VALUES<PreGameBoosterTypes>.size() + VALUES<InGameBoosterTypes>.size() + 3,
              "a new booster needs its RewardIcons, its picture above and its line below");

}

RewardContext::RewardContext(const RewardItem& reward) {
    set("rewardItems", rewardItems);
    // Free and paid coins become one item: 50 free and 100 paid are shown as 150.
    addRewardItem(Coins, reward.freeCoins + reward.paidCoins);
    // The numbers of the preLevelBooster fields do not follow the order of the list, so match them
    // by booster and not by position.
    addRewardItem(DoubleGliders, reward.preLevelBooster3);
    addRewardItem(Rocket, reward.preLevelBooster1);
    addRewardItem(Bomb, reward.preLevelBooster2);
    addRewardItem(Rainbow, reward.preLevelBooster4);
    addRewardItem(Dice, reward.dice);
    addRewardItem(Hammer, reward.hammer);
    addRewardItem(Firework, reward.firework);
    addRewardItem(Train, reward.train);
    addRewardItem(RestoreLives, reward.restoreLives);
    addRewardItem(UnlimitedLivesFor, reward.unlimitedLivesfor);
}

void RewardContext::addRewardItem(int itemType, int count) {
    // A reward with nothing in it leaves the list empty rather than showing zeros.
    if (count <= 0) return;
    auto item = std::make_shared<RewardItemContext>();
    item->rewardIcon = itemType;
    item->count = count;
    // An icon number outside 0 to 10 throws here; a negative one turns into a huge index and
    // throws as well.
    item->icon = resources::picture(REWARDS_TO_SHOW.at(static_cast<std::size_t>(itemType)));
    rewardItems->Add(std::move(item));
}
