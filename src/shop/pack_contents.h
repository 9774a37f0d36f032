#pragma once

#include <memory>

class ObservableList;
struct RewardItem;

// All that a pack holds, coins and lives too, as rows that say "2000", "x5" and "1 h".
std::shared_ptr<ObservableList> packContents(const RewardItem& reward);

// The same without the coins, where these have a figure of their own.
std::shared_ptr<ObservableList> besideCoins(RewardItem reward);

// What is in it when an offer multiplies it, as it will be granted: in single precision and rounded up.
RewardItem times(RewardItem reward, float factor);
