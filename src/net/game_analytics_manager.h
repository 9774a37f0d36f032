#pragma once

#include "core/analytics.h"

class GameAnalyticsManager : public IGameAnalyticsManager {
public:
    GameAnalyticsManager();
    void addResourceEvent(GAResourceFlowType flowType, int coins, std::string_view itemType, LevelID level) override;
    void addProgressionEvent(GAProgressionStatus status, LevelID level) override;
    void addBusinessEvent(std::string_view currency, int cents, std::string_view productId) override;
};

// For all builds that aren't the players': nothing they do may reach the service.
class GameAnalyticsManagerDev : public IGameAnalyticsManager {
public:
    void addResourceEvent(GAResourceFlowType, int, std::string_view, LevelID) override {}
    void addProgressionEvent(GAProgressionStatus, LevelID) override {}
    void addBusinessEvent(std::string_view, int, std::string_view) override {}
};
