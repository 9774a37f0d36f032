// An outside analytics service hears of some moments too, but only from the game that players have.
#pragma once

#include "core/types.h"
#include "engine/text.h"

namespace GACurrencyTypes {
constexpr std::string_view COINS = "coins";
}
namespace GAItemTypes {
// The text differs from the constant's name in places, as with BUY_IN_GAME_BOOSTER, so one can't
// be derived from the other.
constexpr std::string_view ADDITINAL_MOVES = "additinalMoves", EXTRA_LIFE = "extraLife", BOOSTER_PURCHASE = "boosterPurchase",
                           LEVEL_COMPLETE = "levelComplete", BUY_IN_GAME_BOOSTER = "inGameBooterPurchase",
                           COINS_PACK = "coinsPack", BUY_LIVES = "buyLives", CREATE_GROUP = "createGroup";
}
namespace GAItemIds {
// Level 12 in version 3 becomes "12.3", so each version of a level counts as an item of its own.
inline std::string of(LevelID level) { return concat(level.id, '.', level.version); }
}
enum class GAResourceFlowType { SOURCE, SINK }; // coins come in, or go out
enum class GAProgressionStatus { COMPLETE, FAIL };

class IGAEventSender {
public:
    virtual ~IGAEventSender() = default;
    virtual void addResourceEvent(GAResourceFlowType flowType, std::string_view currency, float amount, std::string_view itemType,
                                  std::string_view itemId) = 0;
    virtual void addProgressionEvent(GAProgressionStatus status, int levelId, int levelVersion) = 0;
    // The price is in whole cents: 4.99 is passed as 499.
    virtual void addBusinessEvent(std::string_view currency, int cents, std::string_view itemType, std::string_view itemId,
                                  std::string_view cartType) = 0;
};

class IGameAnalyticsManager {
public:
    virtual ~IGameAnalyticsManager() = default;
    // Returns a reference, so an implementation must have a sender to give at any time, and
    // callers have no null to check for.
    virtual IGAEventSender& eventSender() = 0;
};
