#pragma once

#include "groups/group_commands.h"
#include "ui/binding/data_context.h"

// "groupDetails": a group among those found, which the player may join.
class GroupDetailsContext : public DataContext {
public:
    explicit GroupDetailsContext(const GroupData& group);
    const int groupId;

protected:
    virtual void sendLives(const std::string&) {} // strangers aren't asked for any
    Bindable<std::string> groupName{*this, "groupName"};
    const std::shared_ptr<ObservableList> members = std::make_shared<ObservableList>();

private:
    std::shared_ptr<DataContext> rowOf(const GroupMember& member, const GroupData& group);
    void join();
    void kick(const std::string& deviceId);
    const std::string whoMayJoin;
};

// "userGroupContext": the player's own group, made anew from every reply.
class UserGroupContext : public GroupDetailsContext {
public:
    explicit UserGroupContext(const GetUserGroupCommand::Data& group);
    const std::string& name() const { return groupName; }
    const std::string& description() const { return groupDescription; }
    void claimLostReward(); // one that the server has given, but whose answer never came

private:
    void askLives();
    void sendLives(const std::string& deviceId) override;
    void setReadyToSendLives(bool isReady, int livesLeft);
    void claimQuestReward();
    void claimRewardOf(int id);
    void takeQuestReward(int rewardId);
    void countDown(std::string_view timerKey, int seconds, Bindable<std::string>& shown, const std::function<void()>& ended);
    void scheduleAskLivesTimer(int seconds);
    void scheduleSendLivesTimer(int seconds);

    const int questId, maxLivesToSend;
    bool isRewardGiven = false; // as the server sees it
    std::shared_ptr<DataContext> quest;
    Bindable<std::string> groupDescription{*this, "groupDescription"};
    Bindable<bool> readyToAskLives{*this, "readyToAskLives"}, readyToSendLives{*this, "readyToSendLives"};
    Bindable<int> livesCounter{*this, "livesCounter"}; // that may still be sent
    Bindable<std::string> askLivesCooldown{*this, "askLivesCooldown"}, sendLivesCooldown{*this, "sendLivesCooldown"};
    std::vector<std::shared_ptr<DataContext>> waiting; // rows of those who asked for lives and got none yet
};
