// The messages that the game server sent to this player. The device keeps its own copy of each.
#pragma once

#include "core/app_services.h"
#include "engine/json.h"
#include "engine/ordered_map.h"

#include <string>
#include <vector>

enum class InboxMessageTypes { GLOBAL_MESSAGE = 1, GROUP_LIVES_REWARD = 3 };
enum class InboxMessageStatuses { NEW = 1, READ, DELETED };

struct InboxMessage {
    InboxMessageTypes type = InboxMessageTypes::GLOBAL_MESSAGE;
    std::string id;
    InboxMessageStatuses status = InboxMessageStatuses::NEW;
    int timestamp = 0;       // newer messages are asked for by the largest one
    int sourceTimestamp = 0; // orders the list
    RawJson content;
    template <class J> void json(J& j) {
        j("type", type), j("id", id), j("status", status), j("timestamp", timestamp), j("sourceTimestamp", sourceTimestamp);
        j("content", content);
    }
};
struct InboxMessageContent {
    std::string text, from; // of a global message
    std::string name;       // of the member who sends a life
    template <class J> void json(J& j) { j("text", text), j("from", from), j("name", name); }
};

// Reports and leaves out what this game can't show.
std::vector<InboxMessage> readInboxMessages(const std::vector<RawJson>& list);

class InboxMessagesStorage : public IInboxMessagesStorage {
public:
    InboxMessagesStorage(std::string_view fileName, const IFileEncryption& fileSecurity);
    void load() override;
    void save() override;

    const OrderedMap<std::string, InboxMessage>& getMessages() const { return messages; } // by id, the first to come first
    InboxMessage* getMessage(const std::string& id) { return messages.find(id); }
    void addMessage(InboxMessage message) { messages[message.id] = std::move(message); }

private:
    const std::string dataPath;
    const IFileEncryption& fileSecurity;
    OrderedMap<std::string, InboxMessage> messages;
};
