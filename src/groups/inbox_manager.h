#pragma once

#include "core/application_persistence.h"
#include "groups/inbox_messages.h"
#include "net/sync_triggers.h"
#include "ui/binding/data_context.h"

class InboxContext : public DataContext { // "inbox": what is listed, newest first
public:
    InboxContext() { set("messages", messages); }
    const std::shared_ptr<ObservableList> messages = std::make_shared<ObservableList>();
    Bindable<int> newMessagesCount{*this, "newMessagesCount"};
    Bindable<bool> noNewMessages{*this, "noNewMessages"};
};

// Asks for new messages again and again, and tells the server what the player did with them.
class InboxManager : public Tracked {
public:
    InboxManager(std::unique_ptr<ISyncTriggerPoint> trigger, std::unique_ptr<InboxMessagesStorage> messagesStorage);
    void sync();

private:
    using Statuses = OrderedMap<std::string, InboxMessageStatuses>;
    void updateStatuses();
    void fetchMessages();
    void addMessages(std::vector<InboxMessage> received);
    int newMessages() const;
    void changeMessageStatus(const std::string& id, InboxMessageStatuses status);

    // The screen
    using Row = std::shared_ptr<DataContext>;
    void fillInboxContexts();
    Row rowOf(InboxContext& inbox, const InboxMessage& message);
    void calculateUnreadMessages(InboxContext& inbox) const;
    void openMessage(InboxContext& inbox, const std::string& id, const Row& row);
    void deleteMessage(InboxContext& inbox, const std::string& id, const Row& row);
    void claimLife(InboxContext& inbox, const std::string& id, const Row& row);

    const std::unique_ptr<ISyncTriggerPoint> syncTriggerPoint;
    const std::unique_ptr<InboxMessagesStorage> messagesStorage;
    InboxMessagesStorage& storage = *messagesStorage;
    ApplicationPersistence<Statuses> persistence;
    Statuses statusesToChange; // since the start of the run, and what an earlier one couldn't tell
    const std::shared_ptr<DataContext> currentMessage = std::make_shared<DataContext>(); // in the message popup
    double rowLeftAt = -1;                                                               // on the engine's clock
};
