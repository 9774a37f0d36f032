/*
 * Adds up quest progress in a small store and sends the sum to the server. updateQuest() stores
 * first and sends second, so progress made offline waits there until onConnectionStatusChanged()
 * sends it. A reply takes off only what its own command carried.
 */
#include "groups/quest_update_sender.h"

#include "core/amount.h"
#include "groups/group_commands.h"

namespace {
constexpr std::string_view PENDING = "QuestOfflineProgression", QUEST = "QuestId", GROUP = "GroupId";
}

QuestUpdateSender::QuestUpdateSender() : store("quest.bin", service<IApplicationActions>(), service<IFileEncryption>()) {
    service<IConnectionChecker>().attachOnConnectionChanged(this, &QuestUpdateSender::onConnectionStatusChanged);
}

void QuestUpdateSender::setCurrentQuestInfo(int groupId, int questId) {
    // Progress counts for the quest it was made in, so it is dropped before the new id overwrites
    // the old one. Setting the same quest again keeps it.
    if (questId != store.getValue(QUEST)) store.setValue(PENDING, 0);
    store.setValue(QUEST, questId);
    store.setValue(GROUP, groupId);
}

// Every update carries all that is pending. What a later one adds meanwhile stays so when the earlier one is confirmed.
void QuestUpdateSender::updateQuest(int progression) {
    const int groupId = store.getValue(GROUP), questId = store.getValue(QUEST);
    if (!groupId || !questId) return;
    // The sum is made in 64 bits, so it can't overflow before Amount::of() gets it.
    const int pending = Amount::of(std::int64_t{store.getValue(PENDING)} + progression);
    store.setValue(PENDING, pending);
    if (!service<IConnectionChecker>().hasConnection) return;

    sendCommand(
        GroupQuestUpdateCommand{service<IDeviceIdentifierProvider>().getDeviceId(), questId, groupId, pending}, *this,
        [this, questId, pending](const GroupQuestUpdateCommand::Response& reply) {
            // If 2 were sent and 1 was added meanwhile, 3 are stored and 1 remains. A reply for an
            // earlier quest changes nothing.
            if (reply.status_code == StatusCode::SUCCESS && questId == store.getValue(QUEST))
                store.setValue(PENDING, std::max(store.getValue(PENDING) - pending, 0));
        },
        [](const std::string&) {});
}

void QuestUpdateSender::onConnectionStatusChanged(bool isConnected) {
    // Adding 0 sends what is pending without counting anything twice.
    if (isConnected && store.getValue(PENDING) > 0) updateQuest(0);
}
