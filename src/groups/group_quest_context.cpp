#include "groups/group_quest_context.h"

#include "core/time_utils.h"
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
    progress = std::clamp(group.questProgression / std::max<double>(group.maxQuestProgression, 1), 0., 1.);
    isQuestActive = group.isQuestActive;
    isQuestFailed = !group.isQuestActive && !group.readyToClaimReward;
    timer = "";
    nextQuestTimer = "";
    waitNextQuest = isQuestFailed || hasReward;
    if (waitNextQuest)
        countDown(NEXT_QUEST_START_TIMER, group.timeToNextQuest, nextQuestTimer, &GroupQuestContext::onNextQuestTimerExpire);
    else
        countDown(QUEST_COOLDOWN_TIMER, group.questCooldown, timer, &GroupQuestContext::onQuestTimerExpire);
}

void GroupQuestContext::countDown(std::string_view timerKey, int seconds, Bindable<std::string>& shown,
                                  void (GroupQuestContext::*expired)()) {
    const auto countdown = service<ITimerManager>().scheduleTimer(timerKey, seconds);
    shown = TimeUtils::formatHHMMSS(seconds);
    countdown->onTick.add(this, [&shown](int secondsLeft) { shown = TimeUtils::formatHHMMSS(secondsLeft); });
    countdown->onExpire.add(this, groups::guarded(*this, [this, expired] { (this->*expired)(); }));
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
