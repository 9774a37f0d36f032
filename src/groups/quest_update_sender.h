#pragma once

#include "core/application_persistence.h"
#include "core/server_services.h"

// Counts won levels for the quest of the player's group until the server has confirmed them.
class QuestUpdateSender : public IQuestUpdateSender, public Tracked {
public:
    QuestUpdateSender();
    void setCurrentQuestInfo(int groupId, int questId) override;
    void updateQuest(int progression) override;

private:
    void onConnectionStatusChanged(bool isConnected);
    ApplicationPersistence<int> store;
};
