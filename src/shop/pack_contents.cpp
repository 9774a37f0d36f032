#include "shop/pack_contents.h"

#include "core/reward_configs.h"
#include "ui/popups/reward_context.h"

#include <cmath>

namespace {
constexpr int MINUTES = 60; // of an hour
}

std::shared_ptr<ObservableList> packContents(const RewardItem& reward) {
    const auto items = RewardContext(reward, RewardContext::LevelReward).rewardItems;
    for (const auto& one : *items) {
        auto& item = static_cast<RewardItemContext&>(*one);
        const bool isTime = *item.rewardIcon == RewardContext::UnlimitedLivesFor,
                   isInHours = isTime && *item.count % MINUTES == 0;
        item.prefixString = *item.rewardIcon == RewardContext::Coins || isTime ? "" : "x";
        item.measureUnit = isInHours ? " h" : isTime ? " min" : "";
        if (isInHours) item.count = *item.count / MINUTES;
    }
    return items;
}

RewardItem times(RewardItem reward, float factor) {
    for (int RewardItem::* count :
         {&RewardItem::freeCoins, &RewardItem::paidCoins, &RewardItem::preLevelBooster1, &RewardItem::preLevelBooster2,
          &RewardItem::preLevelBooster3, &RewardItem::preLevelBooster4, &RewardItem::hammer, &RewardItem::train,
          &RewardItem::firework, &RewardItem::dice, &RewardItem::unlimitedLivesfor})
        reward.*count = static_cast<int>(std::ceil(static_cast<float>(reward.*count) * factor));
    return reward;
}
