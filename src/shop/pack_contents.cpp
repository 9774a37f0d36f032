/*
 * Turns a reward into the shop's rows by adjusting the prefix and unit of the items that
 * RewardContext makes, with times given in hours where they reach one.
 */
#include "shop/pack_contents.h"

#include "core/reward_configs.h"
#include "engine/text.h"
#include "ui/popups/reward_context.h"

namespace {

constexpr int MINUTES = 60; // of an hour

void showTime(RewardItemContext& item) { // "45 min", "1 h" or "1:36 h"
    // Both are taken before count is overwritten: 96 leaves count 1 and the unit ":36 h", 65 gives
    // ":05 h".
    const int hours = *item.count / MINUTES, minutes = *item.count % MINUTES;
    item.measureUnit = hours == 0 ? " min" : minutes == 0 ? " h" : concat(minutes < 10 ? ":0" : ":", minutes, " h");
    if (hours > 0) item.count = hours;
}

}

std::shared_ptr<ObservableList> packContents(const RewardItem& reward) {
    const auto items = RewardContext(reward).rewardItems;
    for (const auto& one : *items) {
        auto& item = static_cast<RewardItemContext&>(*one);
        const bool isTime = *item.rewardIcon == RewardContext::UnlimitedLivesFor;
        item.prefixString = *item.rewardIcon == RewardContext::Coins || isTime ? "" : "x";
        item.measureUnit = "";
        if (isTime) showTime(item);
    }
    return items;
}

// Takes its own copy, so the caller's reward keeps its coins.
std::shared_ptr<ObservableList> besideCoins(RewardItem reward) {
    reward.freeCoins = reward.paidCoins = 0;
    return packContents(reward);
}
