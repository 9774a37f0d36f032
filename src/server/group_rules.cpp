#include "server/rules.h"

#include "engine/text.h"

#include <algorithm>

namespace server {

namespace {

constexpr int FIRST_QUEST_REWARD = 20, QUEST_REWARDS = 3; // in the document "rewards"

struct GroupText { // what the owner decides
    std::string groupName;
    std::optional<std::string> description;
    int icon = 0;
    bool isOpen = false;
    int minLevel = 0;
    void applyTo(Group& group) const {
        group.groupName = groupName, group.description = description;
        group.icon = icon, group.isOpen = isOpen, group.minLevel = minLevel;
    }
    template <class J> void json(J& j) {
        j("groupName", groupName), j("description", description), j("icon", icon), j("isOpen", isOpen), j("minLevel", minLevel);
    }
};
template <class J> void describe(J& j, const Group& group) {
    j("groupId", group.groupId), j("groupName", group.groupName), j("description", group.description);
    j("icon", group.icon), j("isOpen", group.isOpen), j("minLevel", group.minLevel);
}

struct Player { // of a stored profile
    std::string name;
    int currentLevel = 1;
    template <class J> void json(J& j) { j("name", name), j("currentLevel", currentLevel); }
};
Player playerOf(World& world, const std::string& deviceId) {
    Player player;
    if (const Account* const account = world.accounts.of(deviceId)) readJson(account->profile.text, player);
    return player;
}

struct GroupMember {
    const std::string name;
    const int level;
    const Member& member;
    const int quest;
    template <class J> void json(J& j) {
        j("name", name), j("level", level), j("deviceId", member.deviceId), j("askHelp", member.askHelp);
        j("livesSent", member.livesSent), j("receivedHelp", member.receivedHelp), j("totalLivesSent", member.totalLivesSent);
        j("questProgression", member.questProgression), j("rewardReceived", member.rewardedQuest == quest);
    }
};
std::vector<RawJson> membersOf(World& world, const Group& group) {
    std::vector<RawJson> members;
    for (const Member& member : group.members) {
        const Player player = playerOf(world, member.deviceId);
        members.push_back({writeJson(GroupMember{player.name, player.currentLevel, member, group.questId})});
    }
    return members;
}
int secondsTo(std::int64_t moment, std::int64_t now) { return static_cast<int>(std::max<std::int64_t>(moment - now, 0)); }

// Founding, changing, finding

struct CreateGroup {
    std::string deviceId;
    GroupText group;
    template <class J> void json(J& j) { j("deviceId", deviceId), group.json(j); }
};
struct GroupId {
    int groupId = 0;
    template <class J> void json(J& j) { j("groupId", groupId); }
};
Reply createGroup(World& world, const CreateGroup& asked) {
    if (world.groups.of(asked.deviceId)) return StatusCode::USER_IS_ALREADY_A_MEMBER_OF_THE_GROUP;
    Group group{.adminDeviceId = asked.deviceId, .members = {{asked.deviceId}}, .questBegan = world.now};
    asked.group.applyTo(group);
    return GroupId{world.groups.create(std::move(group)).groupId};
}

struct UpdateGroup {
    std::string deviceId;
    GroupText group;
    int groupId = 0;
    template <class J> void json(J& j) { j("deviceId", deviceId), group.json(j), j("groupId", groupId); }
};
Reply updateGroup(World& world, const UpdateGroup& asked) {
    Group* const group = world.groups.find(asked.groupId);
    if (!group) return StatusCode::GROUP_NOT_FOUND;
    if (group->adminDeviceId != asked.deviceId) return StatusCode::PERMISSION_DENIED;
    asked.group.applyTo(*group);
    return StatusCode::SUCCESS;
}

struct FindGroups {
    std::string groupName;
    template <class J> void json(J& j) { j("groupName", groupName); }
};
struct FoundGroup {
    const Group& group;
    const int maxMembers;
    template <class J> void json(J& j) {
        describe(j, group), j("membersCount", static_cast<int>(group.members.size())), j("maxMembers", maxMembers);
    }
};
struct FoundGroups {
    std::vector<RawJson> groups;
    template <class J> void json(J& j) { j("groups", groups); }
};
Reply findGroups(World& world, const FindGroups& asked) { // any part of the name will do; the exact one comes first
    FoundGroups found;
    const std::string part = lowerCase(asked.groupName);
    for (const auto& [id, group] : world.groups.all()) {
        if (lowerCase(group.groupName).find(part) == std::string::npos) continue;
        const bool isExact = group.groupName == asked.groupName;
        found.groups.insert(isExact ? found.groups.begin() : found.groups.end(),
                            {writeJson(FoundGroup{group, world.settings.maxMembers})});
    }
    return found;
}

struct GroupInfo {
    const Group& group;
    const int maxMembers;
    const std::vector<RawJson> members;
    template <class J> void json(J& j) {
        describe(j, group), j("askLivesCooldown", 0), j("sendLivesCooldown", 0), j("maxMembers", maxMembers);
        j("adminDeviceId", group.adminDeviceId), j("members", members);
    }
};
Reply getGroupInfo(World& world, const GroupId& asked) {
    const Group* const group = world.groups.find(asked.groupId);
    if (!group) return StatusCode::GROUP_NOT_FOUND;
    return GroupInfo{*group, world.settings.maxMembers, membersOf(world, *group)};
}

struct UserGroup {
    const Group& group;
    const Member& own;
    const ServerSettings& settings;
    const std::vector<RawJson> members;
    const std::int64_t now;
    template <class J> void json(J& j) {
        const std::int64_t questEnds = group.questBegan + settings.questDuration;
        describe(j, group);
        j("askLivesCooldown", secondsTo(own.mayAskAt, now));
        j("sendLivesCooldown", own.livesSent < settings.maxLivesToSend ? 0 : secondsTo(own.livesReturnAt, now));
        j("maxMembers", settings.maxMembers), j("maxLivesToSend", settings.maxLivesToSend), j("members", members);
        j("adminDeviceId", group.adminDeviceId);
        j("readyToClaimReward", group.questProgression >= settings.maxQuestProgression);
        j("questCooldown", secondsTo(questEnds, now)), j("activeQuestId", group.questId);
        j("questProgression", group.questProgression), j("maxQuestProgression", settings.maxQuestProgression);
        j("isQuestActive", now < questEnds), j("timeToNextQuest", secondsTo(questEnds + settings.questPause, now));
    }
};
Reply getUserGroup(World& world, const FromDevice& asked) {
    Group* const group = world.groups.of(asked.deviceId);
    if (!group) return StatusCode::GROUP_NOT_FOUND;
    return UserGroup{*group, *group->find(asked.deviceId), world.settings, membersOf(world, *group), world.now};
}

// Joining and leaving

struct InGroup { // of several commands
    std::string deviceId;
    int groupId = 0;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("groupId", groupId); }
};
Member* memberOf(Group* group, const std::string& deviceId) { return group ? group->find(deviceId) : nullptr; }

Reply joinGroup(World& world, const InGroup& asked) {
    Group* const group = world.groups.find(asked.groupId);
    if (!group) return StatusCode::GROUP_NOT_FOUND;
    if (world.groups.of(asked.deviceId)) return StatusCode::USER_IS_ALREADY_A_MEMBER_OF_THE_GROUP;
    const bool isWelcome = group->isOpen && playerOf(world, asked.deviceId).currentLevel >= group->minLevel;
    if (!isWelcome) return StatusCode::PERMISSION_DENIED;
    if (std::ssize(group->members) >= world.settings.maxMembers) return StatusCode::GROUP_MEMBERS_LIMIT_REACHED;
    group->members.push_back({asked.deviceId});
    return StatusCode::SUCCESS;
}
Reply leaveGroup(World& world, const InGroup& asked) {
    Group* const group = world.groups.find(asked.groupId);
    if (!memberOf(group, asked.deviceId)) return StatusCode::GROUP_NOT_FOUND;
    world.groups.leave(*group, asked.deviceId);
    return StatusCode::SUCCESS;
}
Reply kickGroupMember(World& world, const InGroup& asked) { // it names who goes, not who asks
    Group* const group = world.groups.find(asked.groupId);
    if (!memberOf(group, asked.deviceId)) return StatusCode::GROUP_NOT_FOUND;
    if (group->adminDeviceId == asked.deviceId) return StatusCode::PERMISSION_DENIED;
    world.groups.leave(*group, asked.deviceId);
    return StatusCode::SUCCESS;
}

// Lives

struct AskedLives {
    int cooldown = 0;
    template <class J> void json(J& j) { j("cooldown", cooldown); }
};
Reply askForLives(World& world, const InGroup& asked) {
    Member* const member = memberOf(world.groups.find(asked.groupId), asked.deviceId);
    if (!member) return StatusCode::GROUP_NOT_FOUND;
    if (world.now < member->mayAskAt) return StatusCode::LIVES_ALREADY_ASKED;
    member->askHelp = true, member->receivedHelp = false;
    member->mayAskAt = world.now + world.settings.askLivesCooldown;
    return AskedLives{world.settings.askLivesCooldown};
}

struct SendLives {
    std::string from, to;
    int groupId = 0;
    template <class J> void json(J& j) { j("from", from), j("to", to), j("groupId", groupId); }
};
struct SentLives {
    int cooldown = 0, lives = 0;
    template <class J> void json(J& j) { j("cooldown", cooldown), j("lives", lives); }
};
struct LivesContent {
    std::string from, name;
    int groupId = 0;
    template <class J> void json(J& j) { j("from", from), j("name", name), j("groupId", groupId); }
};
Reply sendLives(World& world, const SendLives& asked) {
    const ServerSettings& settings = world.settings;
    Group* const group = world.groups.find(asked.groupId);
    Member *const from = memberOf(group, asked.from), *const to = memberOf(group, asked.to);
    if (!from || !to) return StatusCode::GROUP_NOT_FOUND;
    const bool isWaiting = to->askHelp && !to->receivedHelp, hasSome = from->livesSent < settings.maxLivesToSend;
    if (!isWaiting || !hasSome || from == to) return StatusCode::LIVES_CAN_NOT_BE_SENT;

    ++from->livesSent, ++from->totalLivesSent, to->receivedHelp = true;
    const LivesContent content{asked.from, playerOf(world, asked.from).name, asked.groupId};
    world.inboxes.send(asked.to, {.type = 3, .content = {writeJson(content)}}, world.now);
    const int left = settings.maxLivesToSend - from->livesSent;
    if (!left) from->livesReturnAt = world.now + settings.sendLivesCooldown;
    return SentLives{left ? 0 : settings.sendLivesCooldown, left};
}

// Quests

struct GroupQuestUpdate {
    std::string deviceId;
    int questId = 0, groupId = 0, levelsCompleted = 0;
    template <class J> void json(J& j) {
        j("deviceId", deviceId), j("questId", questId), j("groupId", groupId), j("levelsCompleted", levelsCompleted);
    }
};
Reply groupQuestUpdate(World& world, const GroupQuestUpdate& asked) { // what comes too late counts nothing
    Group* const group = world.groups.find(asked.groupId);
    Member* const member = memberOf(group, asked.deviceId);
    if (!member) return StatusCode::GROUP_NOT_FOUND;
    const bool isRunning = world.now < group->questBegan + world.settings.questDuration;
    if (asked.questId == group->questId && isRunning) {
        group->questProgression += asked.levelsCompleted;
        member->questProgression += asked.levelsCompleted;
    }
    return Nothing{};
}

struct ClaimQuestReward {
    std::string deviceId;
    int questId = 0, groupId = 0;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("questId", questId), j("groupId", groupId); }
};
struct QuestReward {
    int rewardId = 0;
    template <class J> void json(J& j) { j("rewardId", rewardId); }
};
Reply claimQuestReward(World& world, const ClaimQuestReward& asked) { // again for whom the answer didn't reach
    Group* const group = world.groups.find(asked.groupId);
    Member* const member = memberOf(group, asked.deviceId);
    if (!member) return StatusCode::GROUP_NOT_FOUND;
    const bool isReached = asked.questId == group->questId && group->questProgression >= world.settings.maxQuestProgression;
    if (!isReached && asked.questId != member->rewardedQuest) return StatusCode::REWARD_IS_NOT_AVAILABLE;
    if (isReached) member->rewardedQuest = asked.questId;
    return QuestReward{FIRST_QUEST_REWARD + (asked.questId - 1) % QUEST_REWARDS};
}

// The inbox

struct GetUserInbox {
    std::string deviceId;
    int timestamp = 0;
    std::string appVersion;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("timestamp", timestamp), j("appVersion", appVersion); }
};
struct UserInbox {
    std::vector<InboxMessage> messages;
    int timestamp = 0;
    template <class J> void json(J& j) { j("messages", messages), j("timestamp", timestamp); }
};
Reply getUserInbox(World& world, const GetUserInbox& asked) {
    UserInbox newer{{}, asked.timestamp};
    for (const InboxMessage& message : world.inboxes.of(asked.deviceId)) {
        if (message.timestamp <= asked.timestamp) continue;
        newer.messages.push_back(message);
        newer.timestamp = message.timestamp;
    }
    return newer;
}

struct SetUserInboxStatus {
    struct Item {
        std::string id;
        int status = 0;
        template <class J> void json(J& j) { j("id", id), j("status", status); }
    };
    std::string deviceId;
    std::vector<Item> items;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("items", items); }
};
Reply setUserInboxStatus(World& world, const SetUserInboxStatus& asked) {
    for (const auto& [id, status] : asked.items)
        for (InboxMessage& message : world.inboxes.of(asked.deviceId))
            if (message.id == id) message.status = status;
    return Nothing{};
}

}

void Rules::addGroups() {
    add("createGroup", createGroup);
    add("updateGroup", updateGroup);
    add("findGroups", findGroups);
    add("getGroupInfo", getGroupInfo);
    add("getUserGroup", getUserGroup);
    add("joinGroup", joinGroup);
    add("leaveGroup", leaveGroup);
    add("kickGroupMember", kickGroupMember);
    add("askForLives", askForLives);
    add("sendLives", sendLives);
    add("groupQuestUpdate", groupQuestUpdate);
    add("claimQuestReward", claimQuestReward);
    add("getUserInbox", getUserInbox);
    add("setUserInboxStatus", setUserInboxStatus);
}

}
