#include "groups/group_details_context.h"

#include "core/config_provider.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/time_utils.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/text.h"
#include "groups/group_confirmation.h"
#include "groups/group_pictures.h"
#include "groups/group_quest_context.h"
#include "groups/group_refusals.h"
#include "groups/group_requests.h"

#include <algorithm>

using namespace groups;

namespace {
constexpr std::string_view CHANGED = "The group has changed meanwhile.";
constexpr std::string_view ASK_LIVES_TIMER = "askLivesCooldown", SEND_LIVES_TIMER = "sendLivesCooldown";

bool isKnown(int rewardId) { // 0: none
    if (!rewardId || service<IRewardManager>().getRewardById(rewardId)) return true;
    engine().log.error(concat("[GroupDetailsContext] there is no reward ", rewardId));
    return false;
}
}

// Any group

GroupDetailsContext::GroupDetailsContext(const GroupData& group)
    : groupId(group.groupId),
      whoMayJoin(group.isOpen ? concat("Players can join this group from level ", group.minLevel, " on.")
                              : "This group takes no new players.") {
    for (const GroupMember& member : group.members) members->Add(rowOf(member, group));
    set("members", members);
    set("isOwner", group.adminDeviceId == ownDeviceId());
    set("maxMembersCount", group.maxMembers);
    set("membersCount", members->Count());
    set("isFull", group.maxMembers > 0 && members->Count() >= group.maxMembers);
    set("emblem", emblemOf(group.groupId));
    groupName = group.groupName;
    set("joinGroupCommand", commandOf(*this, &GroupDetailsContext::join));
}

std::shared_ptr<DataContext> GroupDetailsContext::rowOf(const GroupMember& member, const GroupData& group) {
    const auto row = std::make_shared<DataContext>();
    const int order = members->Count();
    const bool isOwner = member.deviceId == group.adminDeviceId;
    row->set("order", order);
    row->set("place", order + 1);
    row->set("portrait", portraitOf(order));
    row->set("level", member.level);
    row->set("playerName", shownName(member.name));
    row->set("isOwner", isOwner);
    row->set("isPlayer", false);
    row->set("canKick", group.adminDeviceId == ownDeviceId() && !isOwner);
    row->set("askLives", false);
    row->set("wasHelped", member.askHelp && member.receivedHelp);
    row->set("totalLivesSent", member.totalLivesSent);
    row->set("progression", member.questProgression);
    const std::string& deviceId = member.deviceId;
    row->set("sendLivesCommand", command(guarded(*this, [this, deviceId] { sendLives(deviceId); })));
    row->set("kickCommand", command(guarded(*this, [this, deviceId, title = "Remove " + shownName(member.name)] {
                 GroupConfirmationContext::ask(title, "Are you sure?", guarded(*this, [this, deviceId] { kick(deviceId); }));
             })));
    return row;
}

void GroupDetailsContext::join() {
    request(
        JoinGroupCommand{{ownDeviceId(), groupId}}, *this,
        [this](const JoinGroupCommand::Response& reply) {
            reloadUserGroup();
            if (isGranted(reply.status_code, GONE, whoMayJoin)) run("hideGroupSearchDetailsPopup");
        },
        [](const std::string&) { reloadUserGroup(); });
}

void GroupDetailsContext::kick(const std::string& deviceId) {
    request(
        KickGroupMemberCommand{{deviceId, groupId}}, *this,
        [kept = shared_from_this()](const KickGroupMemberCommand::Response& reply) {
            reloadUserGroup();
            isGranted(reply.status_code, CHANGED);
        },
        [](const std::string&) {});
}

// The player's own

UserGroupContext::UserGroupContext(const GetUserGroupCommand::Data& group)
    : GroupDetailsContext(group), questId(group.activeQuestId), maxLivesToSend(group.maxLivesToSend) {
    const GroupMember* player = nullptr;
    for (int i = 0; i < members->Count(); ++i) {
        const GroupMember& member = group.members[static_cast<std::size_t>(i)];
        if (!player && member.deviceId == ownDeviceId()) {
            player = &member;
            members->at(i)->set("isPlayer", true);
            members->at(i)->set("wasHelped", false); // its tick says that a life was sent
            members->at(i)->set("playerName", shownName(service<IPlayerPersistenceManager>().player()->name));
        } else if (member.askHelp && !member.receivedHelp)
            waiting.push_back(members->at(i));
    }
    isRewardGiven = player && player->rewardReceived;
    const int livesLeft = player ? std::max(group.maxLivesToSend - player->livesSent, 0) : 0;
    setReadyToSendLives(livesLeft > 0, livesLeft);
    readyToAskLives = player && !player->askHelp;
    groupDescription = group.description.value_or("");
    askLivesCooldown = TimeUtils::formatHHMMSS(group.askLivesCooldown);
    sendLivesCooldown = TimeUtils::formatHHMMSS(group.sendLivesCooldown);
    if (player && player->askHelp) scheduleAskLivesTimer(group.askLivesCooldown);
    if (player && !readyToSendLives) scheduleSendLivesTimer(group.sendLivesCooldown);

    set("quest", quest = std::make_shared<GroupQuestContext>(group, player));
    set("askLivesCommand", commandOf(*this, &UserGroupContext::askLives));
    set("claimQuestRewardCommand", commandOf(*this, &UserGroupContext::claimQuestReward));
}

void UserGroupContext::setReadyToSendLives(bool isReady, int livesLeft) {
    readyToSendLives = isReady;
    livesCounter = livesLeft;
    for (const auto& row : waiting) row->set("askLives", isReady);
}

void UserGroupContext::countDown(std::string_view timerKey, int seconds, Bindable<std::string>& shown,
                                 const std::function<void()>& ended) {
    groups::countDown(timerKey, seconds, *this, shown, ended);
    if (seconds <= 0) ended(); // the server may say that the time is up already: no timer would ever end then
}

void UserGroupContext::scheduleAskLivesTimer(int seconds) {
    countDown(ASK_LIVES_TIMER, seconds, askLivesCooldown, [this] { readyToAskLives = true; });
}
void UserGroupContext::scheduleSendLivesTimer(int seconds) {
    countDown(SEND_LIVES_TIMER, seconds, sendLivesCooldown,
              [this] { setReadyToSendLives(true, livesCounter > 0 ? *livesCounter : maxLivesToSend); });
}

void UserGroupContext::askLives() {
    request(
        AskForLivesCommand{{ownDeviceId(), groupId}}, *this,
        [this](const AskForLivesCommand::Response& reply) {
            if (!isGrantedToMember(reply.status_code)) return;
            readyToAskLives = false;
            scheduleAskLivesTimer(reply.data->cooldown);
        },
        [](const std::string&) {});
}

void UserGroupContext::sendLives(const std::string& deviceId) {
    request(
        SendLivesCommand{ownDeviceId(), deviceId, groupId}, *this,
        [this, kept = shared_from_this()](const SendLivesCommand::Response& reply) {
            reloadUserGroup();
            if (!isGranted(reply.status_code, CHANGED)) return;
            setReadyToSendLives(false, std::max(livesCounter - 1, 0));
            scheduleSendLivesTimer(reply.data->cooldown);
        },
        [](const std::string&) { reloadUserGroup(); });
}

void UserGroupContext::claimQuestReward() { claimRewardOf(questId); }

void UserGroupContext::claimLostReward() {
    const std::optional<int> id = service<IPlayerPersistenceManager>().player()->questToClaim;
    if (id && (isRewardGiven || id != questId)) claimRewardOf(*id);
}

// The server answers the same to whoever asks again. The profile that the gift goes into also says that it is still to come, so
// that it is given once, whichever answer gets lost and whenever the game is killed.
void UserGroupContext::claimRewardOf(int id) {
    service<IPlayerPersistenceManager>().player()->questToClaim = id;
    GameSession::Instance()->saveData();
    request(
        ClaimQuestRewardCommand{ownDeviceId(), id, groupId}, *this,
        [this, id, kept = shared_from_this()](const ClaimQuestRewardCommand::Response& reply) {
            std::optional<int>& toClaim = service<IPlayerPersistenceManager>().player()->questToClaim;
            const StatusCode status = reply.status_code;
            if (status == StatusCode::SUCCESS && toClaim != id) return;            // an earlier answer has brought it
            if (status == StatusCode::SUCCESS && !isKnown(reply.data->rewardId)) { // claimed again when a newer document is here
                if (id == questId && !isRewardGiven) tellOfFailure();
                return;
            }
            if (status == StatusCode::SUCCESS || status == StatusCode::REWARD_IS_NOT_AVAILABLE ||
                status == StatusCode::GROUP_NOT_FOUND)
                toClaim.reset();
            if (status == StatusCode::REWARD_IS_NOT_AVAILABLE && id != questId) return; // nobody has just asked for it
            if (isGrantedToMember(status)) takeQuestReward(reply.data->rewardId);
        },
        [id](const std::string&) { // another answer may have brought it meanwhile
            if (service<IPlayerPersistenceManager>().player()->questToClaim == id) tellOfFailure();
        });
}

void UserGroupContext::takeQuestReward(int rewardId) {
    if (!rewardId) return engine().log.error("[GroupDetailsContext] rewardId is 0");
    if (const auto reward = service<IConfigProvider>().getConfig<RewardsConfig>()->getReward(rewardId))
        run("showRewardPopup", *reward);
    service<IRewardManager>().applyReward(rewardId);
    quest->set("readyToClaimReward", false); // even if the page can't be made anew now
    GameSession::Instance()->saveData();
    GameSession::Instance()->uploadUserData();
    reloadUserGroup();
    run("hideLoadingScreen"); // the gift lies over the page
    run("hideGroupQuestPopup");
}
