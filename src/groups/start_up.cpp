/*
 * Hooks the group quests and the inbox into the game. groupQuests() registers the sender and has
 * joinLobby() called when a lobby scene is entered; joinLobby() then adds the popup commands and
 * puts the contexts of the group forms into the model. inbox() builds the storage and the manager
 * that owns it, then asks for a first sync.
 */
#include "app/start_up.h"

#include "groups/group_forms.h"
#include "groups/group_popups.h"
#include "groups/group_requests.h"
#include "groups/groups_navigation_context.h"
#include "groups/inbox_manager.h"
#include "groups/quest_update_sender.h"
#include "ui/lobby/navigation_context.h"
#include "ui/lobby/transition_scene_manager.h"
#include "ui/lobby/transition_ui.h"

namespace {

constexpr int SECONDS_BETWEEN_INBOX_SYNCS = 30;

// The name becomes part of two commands: "EditGroupPopup" gives "showEditGroupPopup" and
// "hideEditGroupPopup". Both hold the lobby by reference, so they must not run after it is gone.
template <class Popup> void addPopup(TransitionUIManager& lobby, std::string_view name) {
    lobby.addCommand(concat("show", name), [&lobby](const std::any&) { lobby.showPopup<Popup>(); });
    lobby.addCommand(concat("hide", name), [&lobby](const std::any&) { lobby.hidePopup<Popup>(); });
}

void joinLobby(TransitionUIManager& lobby) {
    addPopup<PlayerNamePopup>(lobby, "PlayerNamePopup");
    addPopup<GroupSearchDetailsPopup>(lobby, "GroupSearchDetailsPopup");
    addPopup<GroupConfirmationPopup>(lobby, "GroupConfirmationPopup");
    addPopup<GroupQuestPopup>(lobby, "GroupQuestPopup");
    addPopup<EditGroupPopup>(lobby, "EditGroupPopup");
    // Despite its name this command opens no popup here but runs the group command "gotoInbox".
    lobby.addCommand("showMessagesPopup", [](const std::any&) { groups::run("gotoInbox"); });

    DataBindContext& model = service<IModel>().getRootContext();
    // The search and edit forms start afresh on each entry, unlike the founding form below, which
    // is kept if there is one.
    model.set("searchGroup", std::make_shared<SearchGroupContext>());
    if (const auto founding = model.getContext<CreateGroupContext>("createGroup"))
        founding->set("groupName", ""); // it may still wait for an answer, and then pay
    else
        model.set("createGroup", std::make_shared<CreateGroupContext>());
    model.set("editGroup", std::make_shared<EditGroupContext>());
    // The "navigation" context must be in the model by now, as the result is used without a check.
    model.getContext<NavigationContext>("navigation")->tabOpened.add([](NavigationContext::TabScreens tab) {
        if (tab == NavigationContext::GroupScreen) GroupsNavigationContext::open();
    });
}

}

void startUp::groupQuests() {
    // The function itself is handed over, not its result, so a sender is made only when it is
    // called.
    registerIfAbsent<IQuestUpdateSender>(std::make_unique<QuestUpdateSender>);
    TransitionSceneManager::entered.add(GameSession::Instance(), joinLobby);
}

void startUp::inbox() {
    registerIfAbsent<InboxManager>([] {
        auto storage = std::make_unique<InboxMessagesStorage>("inbox.json", service<IFileEncryption>());
        storage->load();
        // The service is a plain pointer to an object that InboxManager will own. It has to be
        // taken before the std::move below, after which storage.get() would be null; the move
        // doesn't change the object's address.
        registerIfAbsent<IInboxMessagesStorage>([&] { return static_cast<IInboxMessagesStorage*>(storage.get()); });
        auto trigger = std::make_unique<SyncTriggerPoint>(SECONDS_BETWEEN_INBOX_SYNCS, service<ITimerManager>());
        return std::make_unique<InboxManager>(std::move(trigger), std::move(storage));
    });
    service<InboxManager>().sync();
}
