/*
 * Declares the notifications manager; its register_() does nothing, and scheduling doesn't depend
 * on it.
 */
#pragma once

#include "core/app_services.h"

class PushNotificationsManager : public IPushNotificationsManager { // they call the player back
public:
    void register_() override {}
    void scheduleNotifications(int minutesToFullLives) override;
    void cancelNotifications() override;
};
