// What a reward holds, as a list that screens can be bound to.
#pragma once

#include "ui/binding/data_context.h"

struct RewardItem;

class RewardItemContext : public DataContext {
public:
    Bindable<int> count{*this, "count"}, rewardIcon{*this, "rewardIcon"};
    Bindable<const Picture*> icon{*this, "icon"};
    // Around the count, once the item has been revealed.
    Bindable<std::string> prefixString{*this, "prefixString"}, measureUnit{*this, "measureUnit"};
};

class RewardContext : public DataContext {
public:
    enum RewardIcons {
        DoubleGliders,
        Rocket,
        Bomb,
        Rainbow,
        Dice,
        Hammer,
        Firework,
        Train,
        Coins,
        RestoreLives,
        UnlimitedLivesFor
    };

    explicit RewardContext(const RewardItem& rewardItem);
    void addRewardItem(int itemType, int count);
    const std::shared_ptr<ObservableList> rewardItems = std::make_shared<ObservableList>();
};
