// Players' groups with their quests, and everybody's inbox.
#pragma once

#include "server/settings.h"

#include "engine/json.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace server {

struct Member {
    std::string deviceId;
    bool askHelp = false, receivedHelp = false;
    int livesSent = 0, totalLivesSent = 0;
    int questProgression = 0;
    std::optional<int> rewardedQuest = {}; // the last one whose reward was claimed
    std::int64_t mayAskAt = 0, livesReturnAt = 0;
};

struct Group {
    int groupId = 0;
    std::string groupName = {};
    std::optional<std::string> description = {};
    int icon = 0;
    bool isOpen = true;
    int minLevel = 1;
    std::string adminDeviceId = {};
    std::vector<Member> members = {}; // in the order in which they joined

    int questId = 1, questProgression = 0;
    std::int64_t questBegan = 0;

    Member* find(const std::string& deviceId);
    void remove(const std::string& deviceId);                      // the owner's place goes to the next one
    void moveOn(std::int64_t now, const ServerSettings& settings); // to the quest of this moment, and lives that return
};

class Groups {
public:
    Group& create(Group group); // with a new id
    Group* find(int groupId);
    Group* of(const std::string& deviceId);
    void leave(Group& group, const std::string& deviceId); // a group without members is gone
    const std::map<int, Group>& all() const { return groups; }
    void moveOn(std::int64_t now, const ServerSettings& settings);

private:
    std::map<int, Group> groups;
    int lastId = 0;
};

struct InboxMessage {
    int type = 1; // 1: to everybody; 3: lives
    std::string id = {};
    int status = 1, timestamp = 0, sourceTimestamp = 0;
    RawJson content = {};
    template <class J> void json(J& j) {
        j("type", type), j("id", id), j("status", status), j("timestamp", timestamp);
        j("sourceTimestamp", sourceTimestamp), j("content", content);
    }
};

class Inboxes {
public:
    void send(const std::string& deviceId, InboxMessage message, std::int64_t now); // gives it an id and a later time stamp
    std::vector<InboxMessage>& of(const std::string& deviceId) { return messages[deviceId]; }

private:
    std::map<std::string, std::vector<InboxMessage>> messages;
    int lastId = 0, lastTimestamp = 0;
};

}
