#include "groups/group_forms.h"

#include "core/application_constants.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "engine/services.h"
#include "groups/group_confirmation.h"
#include "groups/group_details_context.h"
#include "groups/group_pictures.h"
#include "groups/group_refusals.h"
#include "groups/group_requests.h"

#include <utility>

using namespace groups;
using ApplicationConstants::CREATE_GROUP_PRICE;

static GroupText openToAll(std::string name, std::optional<std::string> description) {
    return {.groupName = std::move(name), .description = std::move(description), .isOpen = true, .minLevel = 1};
}

GroupFormContext::GroupFormContext(std::string_view nameKey) : nameKey(nameKey) {
    contextChanged.add(this, [this](const std::string& changed) {
        if (changed == this->nameKey) hasName = typedName().find_first_not_of(' ') != std::string::npos;
    });
    set(nameKey, "");
}

// Founding

CreateGroupContext::CreateGroupContext() : GroupFormContext("groupName") {
    set("createGroupPrice", CREATE_GROUP_PRICE);
    set("createGroupCommand", commandOf(*this, &CreateGroupContext::createGroup));
}

void CreateGroupContext::createGroup() {
    if (service<IPlayerCoinsManager>().coins().getCurrency() < CREATE_GROUP_PRICE)
        return GroupConfirmationContext::ask("New group", "You have not enough money. Do you want to go to shop?",
                                             [] { run("showShopPopup"); });
    const auto* description = get<std::string>("groupDescription");
    request(
        CreateGroupCommand{ownDeviceId(), openToAll(typedName(), description ? std::optional(*description) : std::nullopt)},
        *this,
        [this](const CreateGroupCommand::Response& reply) {
            if (reply.status_code == StatusCode::USER_IS_ALREADY_A_MEMBER_OF_THE_GROUP) reloadUserGroup();
            if (!isGranted(reply.status_code)) return;
            pay(reply.data->groupId);
            if (isTabOpen()) run("gotoGroups"); // else the player has gone on
        },
        [this, name = typedName(), paid = paidGroup](const std::string& error) {
            engine().log.error(concat("[CreateGroupCommand] error: ", error));
            if (paid == paidGroup) unanswered = name;
            reloadUserGroup();
        });
}

bool CreateGroupContext::settle(const GetUserGroupCommand::Response& userGroup) {
    const std::string name = std::exchange(unanswered, {});
    if (name.empty()) return true;
    if (userGroup.status_code != StatusCode::SUCCESS) {
        if (typedName() != name) return true; // the player has gone on since, and come back
        tellOfFailure();
        return false;
    }
    const auto& group = *userGroup.data;
    if (group.groupName == name && group.adminDeviceId == ownDeviceId()) pay(group.groupId);
    return true;
}

void CreateGroupContext::pay(int groupId) {
    unanswered.clear();                                       // an earlier try has founded nothing
    if (std::exchange(paidGroup, groupId) == groupId) return; // the same button was pressed once more
    service<IPlayerCoinsManager>().buy(CREATE_GROUP_PRICE);
    GameSession::Instance()->sendCoinsSpentEvent(CoinsSpentReason::CREATE_GROUP, "CREATE_GROUP");
    GameSession::Instance()->uploadUserData(); // the server has the group already, and must not give the coins back
}

// Changing

EditGroupContext::EditGroupContext() : GroupFormContext("groupName") {
    set("groupDescription", "");
    set("editGroupCommand", commandOf(*this, &EditGroupContext::editGroup));
}

void EditGroupContext::fill() {
    const auto group = service<IModel>().getRootContext().getContext<UserGroupContext>("userGroupContext");
    if (!group) return;
    set("groupName", group->name());
    set("groupDescription", group->description());
    groupId = group->groupId;
}

void EditGroupContext::editGroup() {
    request(
        UpdateGroupCommand{ownDeviceId(), openToAll(typedName(), *get<std::string>("groupDescription")), groupId}, *this,
        [](const UpdateGroupCommand::Response& reply) {
            if (!isGrantedToMember(reply.status_code)) return;
            if (isTabOpen()) run("gotoGroups");
            run("hideEditGroupPopup");
        },
        [](const std::string& error) {
            engine().log.error(concat("[UpdateGroupCommand] error: ", error));
            run("hideEditGroupPopup");
        });
}

// Finding

SearchGroupContext::SearchGroupContext() : GroupFormContext("groupNameToFind") {
    set("foundGroups", foundGroups);
    set("hasSearched", false);
    set("searchGroupCommand", commandOf(*this, &SearchGroupContext::searchGroup));
}

void SearchGroupContext::searchGroup() {
    request(
        FindGroupsCommand{typedName()}, *this,
        [this](const FindGroupsCommand::Response& reply) {
            if (!isGranted(reply.status_code)) return;
            std::vector<ObservableList::Item> rows;
            for (const auto& group : reply.data->groups) rows.push_back(rowOf(group));
            foundGroups->Clear();
            foundGroups->AddRange(rows);
            set("hasSearched", true);
        },
        [](const std::string& error) { engine().log.error(concat("[FindGroupsCommand] error: ", error)); });
}

std::shared_ptr<DataContext> SearchGroupContext::rowOf(const FindGroupsCommand::Group& group) {
    const auto row = std::make_shared<DataContext>();
    row->set("groupName", group.groupName);
    row->set("emblem", emblemOf(group.groupId));
    row->set("membersCount", group.membersCount);
    row->set("maxMembersCount", group.maxMembers);
    row->set("isFull", group.maxMembers > 0 && group.membersCount >= group.maxMembers);
    const int groupId = group.groupId;
    row->set("groupDetailsPopupCommand", command(guarded(*this, [this, groupId] { showDetails(groupId); })));
    return row;
}

void SearchGroupContext::showDetails(int groupId) {
    request(
        GetGroupInfoCommand{groupId}, *this,
        [](const GetGroupInfoCommand::Response& reply) {
            if (!isGranted(reply.status_code)) return;
            service<IModel>().getRootContext().set("groupDetails", std::make_shared<GroupDetailsContext>(*reply.data));
            run("showGroupSearchDetailsPopup");
        },
        [](const std::string& error) { engine().log.error(concat("[GetGroupInfoCommand] error: ", error)); });
}
