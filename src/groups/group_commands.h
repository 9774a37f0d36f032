// What players' groups ask of the game server.
#pragma once

#include "core/amount.h"
#include "net/server_command.h"

#include <optional>
#include <string>
#include <vector>

struct GroupText { // what its owner decides
    std::string groupName;
    std::optional<std::string> description;
    int icon = 0;
    bool isOpen = false;
    int minLevel = 0;
    template <class J> void json(J& j) {
        j("groupName", groupName), j("description", description), j("icon", icon), j("isOpen", isOpen), j("minLevel", minLevel);
    }
};

struct GroupMember {
    std::string name;
    int level = 0;
    std::string deviceId;
    bool askHelp = false; // for lives
    int livesSent = 0;    // that count against the limit
    bool receivedHelp = false;
    int totalLivesSent = 0;
    int questProgression = 0; // the member's share
    bool rewardReceived = false;
    template <class J> void json(J& j) {
        j("name", name), j("level", level), j("deviceId", deviceId), j("askHelp", askHelp), j("livesSent", livesSent, Amount{});
        j("receivedHelp", receivedHelp), j("totalLivesSent", totalLivesSent), j("questProgression", questProgression);
        j("rewardReceived", rewardReceived);
    }
};

struct GroupData : GroupText {
    int groupId = 0;
    int maxMembers = 0;
    std::string adminDeviceId; // its owner
    std::vector<GroupMember> members;
    template <class J> void json(J& j) {
        j("groupId", groupId), GroupText::json(j), j("maxMembers", maxMembers), j("adminDeviceId", adminDeviceId);
        j("members", members);
    }
};

// Founding, changing, finding

struct CreateGroupCommand {
    static constexpr std::string_view name = "createGroup";
    struct Data {
        int groupId = 0;
        template <class J> void json(J& j) { j("groupId", groupId); }
    };
    using Response = ServerResponse<Data>;
    std::string deviceId;
    GroupText group;
    template <class J> void json(J& j) { j("deviceId", deviceId), group.json(j); }
};
struct UpdateGroupCommand {
    static constexpr std::string_view name = "updateGroup";
    using Response = ServerResponse<>;
    std::string deviceId;
    GroupText group;
    int groupId = 0;
    template <class J> void json(J& j) { j("deviceId", deviceId), group.json(j), j("groupId", groupId); }
};
struct FindGroupsCommand {
    static constexpr std::string_view name = "findGroups";
    struct Group : GroupText {
        int groupId = 0, membersCount = 0, maxMembers = 0;
        template <class J> void json(J& j) {
            j("groupId", groupId), GroupText::json(j), j("membersCount", membersCount), j("maxMembers", maxMembers);
        }
    };
    struct Data {
        std::vector<Group> groups;
        template <class J> void json(J& j) { j("groups", groups); }
    };
    using Response = ServerResponse<Data>;
    std::string groupName;
    template <class J> void json(J& j) { j("groupName", groupName); }
};
struct GetGroupInfoCommand {
    static constexpr std::string_view name = "getGroupInfo";
    using Response = ServerResponse<GroupData>;
    int groupId = 0;
    template <class J> void json(J& j) { j("groupId", groupId); }
};
struct GetUserGroupCommand { // answered with GROUP_NOT_FOUND while the player has none
    static constexpr std::string_view name = "getUserGroup";
    struct Data : GroupData {
        int askLivesCooldown = 0, sendLivesCooldown = 0; // seconds, as are the other times
        int maxLivesToSend = 0;
        bool readyToClaimReward = false;
        int questCooldown = 0, activeQuestId = 0, questProgression = 0, maxQuestProgression = 0;
        bool isQuestActive = false;
        int timeToNextQuest = 0;
        template <class J> void json(J& j) {
            GroupData::json(j), j("askLivesCooldown", askLivesCooldown), j("sendLivesCooldown", sendLivesCooldown);
            j("maxLivesToSend", maxLivesToSend, Amount{}), j("readyToClaimReward", readyToClaimReward);
            j("questCooldown", questCooldown), j("activeQuestId", activeQuestId), j("questProgression", questProgression);
            j("maxQuestProgression", maxQuestProgression), j("isQuestActive", isQuestActive);
            j("timeToNextQuest", timeToNextQuest);
        }
    };
    using Response = ServerResponse<Data>;
    std::string deviceId;
    template <class J> void json(J& j) { j("deviceId", deviceId); }
};

// Members

struct InGroup {
    std::string deviceId;
    int groupId = 0;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("groupId", groupId); }
};
struct JoinGroupCommand : InGroup {
    static constexpr std::string_view name = "joinGroup";
    using Response = ServerResponse<>;
};
struct LeaveGroupCommand : InGroup {
    static constexpr std::string_view name = "leaveGroup";
    using Response = ServerResponse<>;
};
struct KickGroupMemberCommand : InGroup { // names who has to go
    static constexpr std::string_view name = "kickGroupMember";
    using Response = ServerResponse<>;
};

struct LivesCooldown {
    int cooldown = 0; // seconds until the next time
    template <class J> void json(J& j) { j("cooldown", cooldown); }
};
struct AskForLivesCommand : InGroup {
    static constexpr std::string_view name = "askForLives";
    using Response = ServerResponse<LivesCooldown>;
};
struct SendLivesCommand {
    static constexpr std::string_view name = "sendLives";
    using Response = ServerResponse<LivesCooldown>;
    std::string from, to;
    int groupId = 0;
    template <class J> void json(J& j) { j("from", from), j("to", to), j("groupId", groupId); }
};

// Quests

struct GroupQuestUpdateCommand {
    static constexpr std::string_view name = "groupQuestUpdate";
    using Response = ServerResponse<>;
    std::string deviceId;
    int questId = 0, groupId = 0, levelsCompleted = 0; // won, and not confirmed by an earlier reply
    template <class J> void json(J& j) {
        j("deviceId", deviceId), j("questId", questId), j("groupId", groupId), j("levelsCompleted", levelsCompleted);
    }
};
struct ClaimQuestRewardCommand {
    static constexpr std::string_view name = "claimQuestReward";
    struct Data {
        int rewardId = 0;
        template <class J> void json(J& j) { j("rewardId", rewardId); }
    };
    using Response = ServerResponse<Data>;
    std::string deviceId;
    int questId = 0, groupId = 0;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("questId", questId), j("groupId", groupId); }
};
