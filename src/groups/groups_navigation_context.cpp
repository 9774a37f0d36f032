/*
 * Decides which page of the groups' tab is shown, from the server's answer about the player's
 * group and from the state of the connection. open() replaces the context, takes over the page and
 * group number of the one before, asks for a name if that is still due and then asks for the
 * group. Answers end in onUserGroup and failures in the handler from whenUnanswered, and both can
 * set screenIndex. A lost connection sets it too, and its return can repeat the question.
 */
#include "groups/groups_navigation_context.h"

#include "core/player_data.h"
#include "core/profile_services.h"
#include "engine/services.h"
#include "groups/group_confirmation.h"
#include "groups/group_details_context.h"
#include "groups/group_forms.h"
#include "groups/group_quest_context.h"
#include "groups/group_refusals.h"
#include "groups/group_requests.h"

#include <utility>

using namespace groups;

namespace {

const std::string FIRST_ENTER = "FirstEnterToGroup"; // 0 until the player has answered, be it with no name

class PlayerNamePopupContext : public DataContext { // "playerNamePopup"
public:
    explicit PlayerNamePopupContext(std::function<void()> onConfirmAction) {
        set("playerName", service<IPlayerPersistenceManager>().player()->name);
        set("confirmCommand", command(guarded(*this, [this, onConfirmAction = std::move(onConfirmAction)] {
                // The name is stored before the callback runs, since the callback uploads the
                // player's data.
                service<IPlayerPersistenceManager>().player()->name = *get<std::string>("playerName");
                onConfirmAction();
            })));
    }
};

}

void GroupsNavigationContext::open() {
    const auto context = std::make_shared<GroupsNavigationContext>();
    DataBindContext& model = service<IModel>().getRootContext();
    // Until screenIndex is first set, page() falls back on the value copied here.
    if (const auto before = model.getContext<GroupsNavigationContext>("groupsNavigationContext"))
        context->pageBefore = before->page(), context->groupId = before->groupId;
    model.set("groupsNavigationContext", context);
    context->askForName();
    context->checkUserGroupStatus();
    service<IConnectionChecker>().attachOnConnectionChanged(context.get(), &GroupsNavigationContext::onConnectionChanged);
}

GroupsNavigationContext::GroupsNavigationContext() {
    struct {
        std::string_view key;
        Screens screen;
    } constexpr SCREENS[]{{"gotoGroupSearchScreen", SEARCH},
                          {"gotoGroupFeedScreen", OWN_GROUP},
                          {"gotoCreateGroupScreen", CREATE},
                          {"gotoNoInternetConnectionScreen", NO_CONNECTION}};
    for (const auto& [key, screen] : SCREENS) set(key, command(guarded(*this, [this, screen] { screenIndex = screen; })));
    set("gotoEditGroupScreen", command([] { run("showEditGroupPopup"); }));
    set("exitGroupCommand", commandOf(*this, &GroupsNavigationContext::askToExit));
    set("getUserGroupCommand", commandOf(*this, &GroupsNavigationContext::checkUserGroupStatus));
}

// The player's name

void GroupsNavigationContext::askForName() {
    if (engine().preferences.number(FIRST_ENTER).value_or(0)) return;
    service<IModel>().getRootContext().set("playerNamePopup",
                                           std::make_shared<PlayerNamePopupContext>(guarded(*this, [this] { uploadName(); })));
    run("showPlayerNamePopup");
}

void GroupsNavigationContext::uploadName() { // other members are shown what the server knows
    const std::function<void()> hideLoadingScreen = showLoadingScreen();
    auto& server = service<IClientServerAPI>();
    const auto stopListening = [this, &server] {
        server.onUserDataUploaded.remove(nameUploaded);
        server.onUserDataUploadError.remove(nameNotUploaded);
    };
    // Drops the pair of an earlier upload, so that one answer isn't handled twice.
    stopListening();
    nameUploaded = server.onUserDataUploaded.add(this, guarded(*this, [this, stopListening, hideLoadingScreen] {
                                                     stopListening();
                                                     // The request goes out before this upload's loading
                                                     // screen is given up. With the tab open it takes the
                                                     // next number, say 2 after 1, so the hide for 1 does
                                                     // nothing and the screen stays until the group's
                                                     // answer is in.
                                                     checkUserGroupStatus();
                                                     hideLoadingScreen();
                                                 }));
    nameNotUploaded = server.onUserDataUploadError.add(this, [stopListening, hideLoadingScreen](const std::string&) {
        stopListening();
        hideLoadingScreen();
    });
    GameSession::Instance()->uploadUserData();
    // Set without waiting for the upload's answer: if that fails, the player isn't asked for the
    // name again.
    engine().preferences.set(FIRST_ENTER, 1);
    engine().preferences.save();
}

// The player's group

void GroupsNavigationContext::checkUserGroupStatus() {
    // Counted before whenUnanswered() is called, which copies the number: if request 3 fails after
    // request 4 was sent, 3 differs from 4 and the failure leaves the page alone.
    ++timesAsked;
    request(
        GetUserGroupCommand{ownDeviceId()}, *this, [this](const GetUserGroupCommand::Response& reply) { onUserGroup(reply); },
        whenUnanswered());
}

// What a lost connection took along fails much later: by then the page may have been made anew.
std::function<void(const std::string&)> GroupsNavigationContext::whenUnanswered() {
    return [this, asked = timesAsked](const std::string&) {
        if (asked != timesAsked) return;
        screenIndex = NO_CONNECTION;
        // Lets onConnectionChanged ask again when it next reports a connection, even if no loss
        // was reported.
        connectionWasLost = true;
    };
}

// A status other than the two handled here leaves the page as it was: page() gives the present
// one, or the last visit's when none is set yet.
void GroupsNavigationContext::onUserGroup(const GetUserGroupCommand::Response& reply) {
    DataBindContext& model = service<IModel>().getRootContext();
    const auto founding = model.getContext<CreateGroupContext>("createGroup");
    if (reply.status_code == StatusCode::GROUP_NOT_FOUND) {
        GroupQuestContext::forgetTimers();
        isMember = false;
        // With a founding form whose settle() returns false the create page opens; without a form,
        // or when it returns true, the search page does.
        screenIndex = founding && !founding->settle(reply) ? CREATE : SEARCH;
        service<IQuestUpdateSender>().setCurrentQuestInfo(0, 0);
    } else if (reply.status_code == StatusCode::SUCCESS) {
        isMember = true;
        screenIndex = OWN_GROUP;
        groupId = reply.data->groupId;
        const auto group = std::make_shared<UserGroupContext>(*reply.data);
        model.set("userGroupContext", group);
        service<IQuestUpdateSender>().setCurrentQuestInfo(groupId, reply.data->activeQuestId);
        if (founding) founding->settle(reply);
        const auto details = model.getContext<GroupDetailsContext>("groupDetails");
        if (details && details->groupId == groupId) run("hideGroupSearchDetailsPopup"); // joined, though no answer said so
        group->claimLostReward();
    } else
        screenIndex = page();
}

void GroupsNavigationContext::askToExit() {
    GroupConfirmationContext::ask("Leave the group", "Are you sure?", guarded(*this, [this] { exitGroup(); }));
}

void GroupsNavigationContext::exitGroup() {
    request(
        LeaveGroupCommand{{ownDeviceId(), groupId}}, *this,
        [this](const LeaveGroupCommand::Response& reply) {
            // When the group wasn't found, isGrantedToMember has asked for the player's group
            // already, and that answer sets the page.
            if (!isGrantedToMember(reply.status_code)) return;
            GroupQuestContext::forgetTimers();
            isMember = false;
            screenIndex = SEARCH;
            groupId = 0;
        },
        whenUnanswered());
}

// std::exchange clears the mark at the first report of a connection, whatever page is open, but
// the group is asked for only if the page for no connection still shows. A player who has gone to
// another page is not pulled away.
void GroupsNavigationContext::onConnectionChanged(bool isConnected) {
    if (!isConnected) {
        connectionWasLost = true;
        screenIndex = NO_CONNECTION;
        if (isTabOpen()) run("hideLoadingScreen"); // nobody waits for what won't come
    } else if (std::exchange(connectionWasLost, false) && screenIndex == NO_CONNECTION)
        checkUserGroupStatus();
}
