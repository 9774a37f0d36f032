/*
 * Offers two managers behind one interface, one whose sender passes events to the analytics
 * service and one whose sender drops them. Code that sends events needn't know which it was given.
 */
#pragma once

#include "core/analytics.h"

class GAEventSender : public IGAEventSender {
public:
    void addResourceEvent(GAResourceFlowType flowType, std::string_view currency, float amount, std::string_view itemType,
                          std::string_view itemId) override;
    void addProgressionEvent(GAProgressionStatus status, int levelId, int levelVersion) override;
    void addBusinessEvent(std::string_view currency, int cents, std::string_view itemType, std::string_view itemId,
                          std::string_view cartType) override;
};
class GameAnalyticsManager : public IGameAnalyticsManager {
public:
    GameAnalyticsManager();
    // The sender is part of the manager, so the reference is valid no longer than the manager
    // itself.
    IGAEventSender& eventSender() override { return sender; }

private:
    GAEventSender sender;
};

// For all builds that aren't the players': nothing they do may reach the service.
class GAEventSenderDev : public IGAEventSender {
public:
    // A new event in the interface needs an empty body here too.
    void addResourceEvent(GAResourceFlowType, std::string_view, float, std::string_view, std::string_view) override {}
    void addProgressionEvent(GAProgressionStatus, int, int) override {}
    void addBusinessEvent(std::string_view, int, std::string_view, std::string_view, std::string_view) override {}
};
// Has no constructor that initialises the service, unlike its counterpart, so creating it leaves
// analytics untouched.
class GameAnalyticsManagerDev : public IGameAnalyticsManager {
public:
    IGAEventSender& eventSender() override { return sender; }

private:
    GAEventSenderDev sender;
};
