// An outside analytics service hears of some moments too, but only from the game that players have.
#pragma once

#include "core/types.h"

#include <string_view>

namespace GAItemTypes {
constexpr std::string_view ADDITINAL_MOVES = "additinalMoves", EXTRA_LIFE = "extraLife", BOOSTER_PURCHASE = "boosterPurchase",
                           LEVEL_COMPLETE = "levelComplete", BUY_IN_GAME_BOOSTER = "inGameBooterPurchase",
                           COINS_PACK = "coinsPack", BUY_LIVES = "buyLives", CREATE_GROUP = "createGroup";
}
enum class GAResourceFlowType { SOURCE, SINK }; // coins come in, or go out
enum class GAProgressionStatus { COMPLETE, FAIL };

class IGameAnalyticsManager {
public:
    virtual ~IGameAnalyticsManager() = default;
    virtual void addResourceEvent(GAResourceFlowType flowType, int coins, std::string_view itemType, LevelID level) = 0;
    virtual void addProgressionEvent(GAProgressionStatus status, LevelID level) = 0;
    virtual void addBusinessEvent(std::string_view currency, int cents, std::string_view productId) = 0;
};
