/*
 * Reminds the player to come back: once when the lives are full again, and once after each of the
 * next three days. Both public methods hand over to the engine's notifications.
 */
#include "net/push_notifications_manager.h"
#include "core/application_constants.h"
#include "engine/services.h"

namespace {
constexpr const char* MESSAGE = "You have a full set of five lives to continue playing and beat more levels!";
constexpr int MINUTES_IN_DAY = 1440, DAYS = 3;

void scheduleNotification(int minutesToStart) {
    engine().notifications.schedule({minutesToStart, std::string(ApplicationConstants::PRODUCT_NAME), MESSAGE});
}
}

void PushNotificationsManager::scheduleNotifications(int minutesToFullLives) {
    // With zero or less there is no refill to wait for, so only the daily ones remain, at 1440,
    // 2880 and 4320 minutes.
    if (minutesToFullLives > 0) scheduleNotification(minutesToFullLives);
    for (int day = 1; day <= DAYS; ++day) scheduleNotification(day * MINUTES_IN_DAY);
}

void PushNotificationsManager::cancelNotifications() { engine().notifications.cancelAll(); }
