#pragma once

#include <memory>

class ObservableList;
struct RewardItem;

// All that a pack holds, coins and lives too, as rows that say "2000", "x5" and "1 h".
std::shared_ptr<ObservableList> packContents(const RewardItem& reward);

// The same without the coins, where these have a figure of their own.
std::shared_ptr<ObservableList> besideCoins(RewardItem reward);
