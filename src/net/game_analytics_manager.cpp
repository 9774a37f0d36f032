/*
 * Translates the game's analytics events into the strings that the engine's analytics service
 * takes. Creating the manager initialises that service, so it has to exist before events are sent.
 */
#include "net/game_analytics_manager.h"
#include "engine/services.h"

GameAnalyticsManager::GameAnalyticsManager() { engine().analytics.initialise(); }

void GAEventSender::addResourceEvent(GAResourceFlowType flowType, std::string_view currency, float amount,
                                     std::string_view itemType, std::string_view itemId) {
    // Whatever isn't SINK is sent as a source.
    engine().analytics.resource(flowType == GAResourceFlowType::SINK ? "sink" : "source", std::string(currency), amount,
                                std::string(itemType), std::string(itemId));
}
void GAEventSender::addProgressionEvent(GAProgressionStatus status, int levelId, int levelVersion) {
    // Every status but COMPLETE counts as a failure. Level 12 in version 3 is sent as "level",
    // "12", "3".
    engine().analytics.progression(status == GAProgressionStatus::COMPLETE ? "complete" : "fail",
                                   {"level", std::to_string(levelId), std::to_string(levelVersion)});
}
void GAEventSender::addBusinessEvent(std::string_view currency, int cents, std::string_view itemType, std::string_view itemId,
                                     std::string_view cartType) {
    engine().analytics.business(std::string(currency), cents, std::string(itemType), std::string(itemId), std::string(cartType));
}
