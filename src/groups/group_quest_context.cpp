/*
 * Turns one answer about the player's group into the values that the quest screen is bound to. The
 * constructor works out the quest's state and starts one countdown, either to the quest's end or
 * to the next quest. When that runs out the flags change at once and the group is asked for again.
 */
#include "groups/group_quest_context.h"

#include "groups/group_requests.h"

#include <algorithm>

namespace {
constexpr std::string_view QUEST_COOLDOWN_TIMER = "QuestCooldownTimer", NEXT_QUEST_START_TIMER = "NextQuestStartTimer";
}

GroupQuestContext::GroupQuestContext(const GetUserGroupCommand::Data& group, const GroupMember* player) {
    const bool hasReward = player && player->rewardReceived;
    hasActiveQuest = group.activeQuestId != 0;
    readyToClaimReward = group.readyToClaimReward && player && !hasReward;
    questCooldown = group.questCooldown;
    questProgression = group.questProgression;
    maxQuestProgression = group.maxQuestProgression;
    // The lower bound of 1 prevents a division by zero and makes the division one of doubles: 15
    // of 20 gives 0.75, and 25 of 20 is cut to 1.
    progress = std::clamp(group.questProgression / std::max<double>(group.maxQuestProgression, 1), 0., 1.);
    isQuestActive = group.isQuestActive;
    isQuestFailed = !group.isQuestActive && !group.readyToClaimReward;
    timer = "";
    nextQuestTimer = "";
    waitNextQuest = isQuestFailed || hasReward;
    if (waitNextQuest)
        groups::countDown(NEXT_QUEST_START_TIMER, group.timeToNextQuest, *this, nextQuestTimer,
                          [this] { onNextQuestTimerExpire(); });
    else
        groups::countDown(QUEST_COOLDOWN_TIMER, group.questCooldown, *this, timer, [this] { onQuestTimerExpire(); });
}

void GroupQuestContext::onQuestTimerExpire() {
    waitNextQuest = true;
    isQuestActive = false;
    groups::reloadUserGroup();
}

void GroupQuestContext::onNextQuestTimerExpire() {
    waitNextQuest = false;
    groups::reloadUserGroup();
}

void GroupQuestContext::forgetTimers() {
    for (const std::string_view timer : {QUEST_COOLDOWN_TIMER, NEXT_QUEST_START_TIMER})
        if (service<ITimerManager>().hasTimer(timer)) service<ITimerManager>().removeTimer(timer);
}
