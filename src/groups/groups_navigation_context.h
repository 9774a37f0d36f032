#pragma once

#include "groups/group_commands.h"
#include "ui/binding/data_context.h"

// "groupsNavigationContext": which page of the groups' tab is open. A new one each time the tab is opened.
class GroupsNavigationContext : public DataContext {
public:
    enum Screens { OWN_GROUP, SEARCH, CREATE, NO_CONNECTION };
    static void open();
    GroupsNavigationContext();

private:
    void askForName();
    void uploadName();
    void checkUserGroupStatus();
    void onUserGroup(const GetUserGroupCommand::Response& reply);
    std::function<void(const std::string& error)> whenUnanswered();
    void askToExit();
    void exitGroup();
    void onConnectionChanged(bool isConnected);
    int page() const { return ContainsKey("screenIndex") ? *screenIndex : pageBefore; }

    Bindable<bool> isMember{*this, "isMember"};
    Bindable<int> screenIndex{*this, "screenIndex"};
    int pageBefore = NO_CONNECTION; // of the last visit; at first the one that can ask again
    int groupId = 0, timesAsked = 0;
    bool connectionWasLost = false;
    Listener nameUploaded, nameNotUploaded;
};
