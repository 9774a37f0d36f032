// Where names are typed: to found a group, to change one, to find one.
#pragma once

#include "groups/group_commands.h"
#include "ui/binding/data_context.h"

class GroupFormContext : public DataContext {
protected:
    explicit GroupFormContext(std::string_view nameKey);
    const std::string& typedName() const { return *get<std::string>(nameKey); }

private:
    const std::string_view nameKey;
    Bindable<bool> hasName{*this, "hasName"}; // else its button is of no use
};

class CreateGroupContext : public GroupFormContext { // "createGroup"
public:
    CreateGroupContext();
    // After a request whose answer never came the player's group tells whether there is one to pay for. False: there is none.
    bool settle(const GetUserGroupCommand::Response& userGroup);

private:
    void createGroup();
    void pay(int groupId);
    std::string unanswered; // the name of the group that may have been founded
    int paidGroup = 0;      // the latest
};

class EditGroupContext : public GroupFormContext { // "editGroup"
public:
    EditGroupContext();
    void fill(); // with what the player's group is called now

private:
    void editGroup();
    int groupId = 0;
};

class SearchGroupContext : public GroupFormContext { // "searchGroup"
public:
    SearchGroupContext();

private:
    void searchGroup();
    std::shared_ptr<DataContext> rowOf(const FindGroupsCommand::Group& group);
    void showDetails(int groupId);
    const std::shared_ptr<ObservableList> foundGroups = std::make_shared<ObservableList>();
};
