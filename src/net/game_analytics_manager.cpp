#include "net/game_analytics_manager.h"
#include "engine/services.h"
#include "engine/text.h"

GameAnalyticsManager::GameAnalyticsManager() { engine().analytics.initialise(); }

void GameAnalyticsManager::addResourceEvent(GAResourceFlowType flowType, int coins, std::string_view itemType, LevelID level) {
    engine().analytics.resource(flowType == GAResourceFlowType::SINK ? "sink" : "source", "coins", static_cast<float>(coins),
                                std::string(itemType), concat(level.id, '.', level.version));
}
void GameAnalyticsManager::addProgressionEvent(GAProgressionStatus status, LevelID level) {
    engine().analytics.progression(status == GAProgressionStatus::COMPLETE ? "complete" : "fail",
                                   {"level", std::to_string(level.id), std::to_string(level.version)});
}
void GameAnalyticsManager::addBusinessEvent(std::string_view currency, int cents, std::string_view productId) {
    engine().analytics.business(std::string(currency), cents, std::string(GAItemTypes::COINS_PACK), std::string(productId), "");
}
