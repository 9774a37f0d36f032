#pragma once

#include "groups/group_commands.h"
#include "ui/binding/data_context.h"

// "userGroupContext.quest": the levels that a group has to win together before the time is up.
class GroupQuestContext : public DataContext {
public:
    GroupQuestContext(const GetUserGroupCommand::Data& group, const GroupMember* player);
    static void forgetTimers(); // of a group that the player has left

private:
    void onQuestTimerExpire();
    void onNextQuestTimerExpire();

    Bindable<bool> hasActiveQuest{*this, "hasActiveQuest"}, readyToClaimReward{*this, "readyToClaimReward"};
    Bindable<int> questCooldown{*this, "questCooldown"}, questProgression{*this, "questProgression"},
        maxQuestProgression{*this, "maxQuestProgression"};
    Bindable<double> progress{*this, "progress"}; // as a share
    Bindable<bool> isQuestActive{*this, "isQuestActive"}, isQuestFailed{*this, "isQuestFailed"},
        waitNextQuest{*this, "waitNextQuest"};
    Bindable<std::string> timer{*this, "timer"}, nextQuestTimer{*this, "nextQuestTimer"};
};
