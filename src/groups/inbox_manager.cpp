/*
 * Keeps the player's messages in step with the server and fills the screen that lists them. Each
 * sync first sends the statuses that the player has changed, if there are some, then asks for
 * messages; whether an answer or an error comes, the list is built anew from the storage. Buttons
 * in a row lead to opening, deleting or claiming, which go through changeMessageStatus so that the
 * storage and the statuses for the server agree. New messages are counted from the storage, so a
 * status has to change before the count is taken.
 */
#include "groups/inbox_manager.h"

#include "core/profile_services.h"
#include "core/sound_manager.h"
#include "engine/services.h"
#include "groups/group_requests.h"
#include "ui/lobby/transition_scene_manager.h"
#include "ui/wallet/top_wallet_panel.h"

#include <algorithm>

using namespace groups;

namespace {

constexpr std::string_view STATUSES = "InboxStatuses";
constexpr int LETTERS_IN_ROW = 48;
constexpr float IMPATIENCE = .3f; // seconds in which another tap was meant for the row that has gone, not for the next one

// Shortens a text to one line by walking through its UTF-8 bytes and adding up widths. Later bytes
// are skipped before the limit is tested, so the cut falls between letters, not inside one. A text
// of 60 plain letters without a blank is cut at byte 48; with a blank at 45 the cut is there, but
// one at 10 is not above 24 and is ignored. 24 wide letters of three bytes fill the row too, with
// the cut at byte 72.
std::string firstWords(std::string text) {
    std::ranges::replace(text, '\n', ' ');
    std::size_t end = 0;
    for (int letters = 0; end < text.size(); ++end) {
        const auto byte = static_cast<unsigned char>(text[end]);
        if ((byte & 0xC0) == 0x80) continue; // the later ones of a letter
        if (letters >= LETTERS_IN_ROW) break;
        letters += byte >= 0xE3 ? 2 : 1; // Chinese, Japanese and Korean ones are wide, and so are emoji
    }
    if (end == text.size()) return text;
    const std::size_t blank = text.rfind(' ', end);
    const bool hasWords = blank != std::string::npos && blank > end / 2; // else there are hardly any blanks
    return text.substr(0, hasWords ? blank : end) + "…";
}

struct GetUserInboxCommand {
    static constexpr std::string_view name = "getUserInbox";
    struct Data {
        std::vector<RawJson> messages;
        template <class J> void json(J& j) { j("messages", messages); }
    };
    using Response = ServerResponse<Data>;
    std::string deviceId;
    int timestamp = 0;
    std::string appVersion;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("timestamp", timestamp), j("appVersion", appVersion); }
};

struct SetUserInboxStatusCommand {
    static constexpr std::string_view name = "setUserInboxStatus";
    using Response = ServerResponse<>;
    struct Item {
        std::string id;
        InboxMessageStatuses status;
        template <class J> void json(J& j) { j("id", id), j("status", status); }
    };
    std::string deviceId;
    std::vector<Item> items;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("items", items); }
};

}

InboxManager::InboxManager(std::unique_ptr<ISyncTriggerPoint> trigger, std::unique_ptr<InboxMessagesStorage> messagesStorage)
    : syncTriggerPoint(std::move(trigger)),
      messagesStorage(std::move(messagesStorage)),
      persistence("inboxStatuses.json", service<IApplicationActions>(), service<IFileEncryption>()),
      statusesToChange(persistence.getValue(STATUSES)) {
    syncTriggerPoint->onSync.add(this, &InboxManager::sync);
}

void InboxManager::sync() {
    if (!statusesToChange.empty()) updateStatuses();
    fetchMessages();
}

// All changes of this run go out each time. What is stored is for the next run, if nobody confirms it in this one.
void InboxManager::updateStatuses() {
    // Puts back what an earlier success removed, since the map itself is not emptied and goes out
    // whole.
    persistence.setValue(STATUSES, statusesToChange);
    SetUserInboxStatusCommand command{ownDeviceId(), {}};
    for (const auto& [id, status] : statusesToChange) command.items.push_back({id, status});
    sendCommand(
        command, *this,
        [this, told = statusesToChange](const SetUserInboxStatusCommand::Response& reply) {
            // If they differ, the stored map holds a newer change, and removing it would lose that
            // change for the next run.
            const bool isAllTold = told == statusesToChange; // the player may have gone on meanwhile
            if (reply.status_code == StatusCode::SUCCESS && isAllTold) persistence.remove(STATUSES);
        },
        [](const std::string& error) { engine().log.info(concat("[SetUserInboxStatusCommand] error:", error)); });
}

void InboxManager::fetchMessages() {
    int newest = 0;
    // Deleted messages count too, as deleting changes just their status. With nothing stored, 0 is
    // sent.
    for (const auto& [id, message] : storage.getMessages()) newest = std::max(newest, message.timestamp);
    sendCommand(
        GetUserInboxCommand{ownDeviceId(), newest, engine().device.appVersion}, *this,
        [this](const GetUserInboxCommand::Response& reply) {
            if (reply.status_code == StatusCode::SUCCESS)
                addMessages(readInboxMessages(reply.data->messages));
            else
                engine().log.error(concat("[GetUserInboxCommand] error:", describe(reply.status_code)));
            fillInboxContexts();
        },
        [this](const std::string& error) { // who plays offline gets one with every sync
            engine().log.info(concat("[GetUserInboxCommand] error:", error));
            fillInboxContexts();
        });
}

void InboxManager::addMessages(std::vector<InboxMessage> received) {
    const int newBefore = newMessages();
    for (InboxMessage& message : received) {
        // A message that comes again keeps the status it has here, so one that was read or deleted
        // does not return as new.
        if (const InboxMessage* known = storage.getMessage(message.id)) message.status = known->status;
        storage.addMessage(std::move(message));
    }
    // A level shows nothing that would tell what it was.
    if (newMessages() > newBefore && scene::first<TransitionSceneManager>()) SoundManager::play(ScreenSoundKeys::MESSAGE_ARRIVES);
}

void InboxManager::changeMessageStatus(const std::string& id, InboxMessageStatuses status) {
    InboxMessage* message = storage.getMessage(id);
    // The early return also spares a save when a read message is opened again.
    if (!message || message->status == status) return;
    message->status = status;
    // One entry for each message: read and then deleted, it goes out as deleted.
    statusesToChange[id] = status;
    persistence.setValue(STATUSES, statusesToChange);
    persistence.save(); // after a kill the server must still hear of it, or it gives the message again
    storage.save();
}

// The screen

void InboxManager::fillInboxContexts() {
    const auto inbox = std::make_shared<InboxContext>();
    std::vector<const InboxMessage*> listed; // equal stamps keep their order
    for (const auto& [id, message] : storage.getMessages()) {
        if (message.status == InboxMessageStatuses::DELETED) continue;
        // std::greater makes the order descending: a 5 put into 5, 3 lands after the first 5,
        // giving 5, 5, 3.
        const auto place =
            std::ranges::upper_bound(listed, message.sourceTimestamp, std::greater(), &InboxMessage::sourceTimestamp);
        listed.insert(place, &message);
    }

    std::vector<Row> rows;
    for (const InboxMessage* message : listed) rows.push_back(rowOf(*inbox, *message));
    inbox->messages->AddRange(rows);
    calculateUnreadMessages(*inbox);
    service<IModel>().getRootContext().set("inbox", inbox);
}

int InboxManager::newMessages() const {
    return static_cast<int>(std::ranges::count_if(
        storage.getMessages(), [](const auto& entry) { return entry.second.status == InboxMessageStatuses::NEW; }));
}

void InboxManager::calculateUnreadMessages(InboxContext& inbox) const {
    inbox.newMessagesCount = newMessages();
    inbox.noNewMessages = inbox.newMessagesCount == 0;
}

InboxManager::Row InboxManager::rowOf(InboxContext& inbox, const InboxMessage& message) {
    const Row row = std::make_shared<DataContext>();
    InboxMessageContent content;
    readJson(message.content.text, content);
    const auto ask = [&](std::string_view key, bool isAsked) {
        row->set(key, command(guarded(*row, [&its = *row, isAsked] { its.set("askForDelete", isAsked); })));
    };
    const auto act = [&](std::string_view key, void (InboxManager::*handler)(InboxContext&, const std::string&, const Row&)) {
        // The row is captured by reference, because it holds this command and a shared pointer
        // would keep both alive for good. The inbox is held weakly: a row of a replaced list does
        // nothing once that list's inbox is gone.
        row->set(key, command(guarded(*row, [this, handler, inbox = Ref(&inbox), &its = *row, id = message.id] {
                     // If a row left at 10.0, a tap at 10.2 is late and one at 10.4 counts. The
                     // first value of rowLeftAt, -1, lets even a tap at time 0 pass.
                     const bool isLate = engine().clock.time < rowLeftAt + IMPATIENCE;
                     if (inbox && !isLate) (this->*handler)(*inbox, id, its.shared_from_this());
                 })));
    };
    if (message.type == InboxMessageTypes::GROUP_LIVES_REWARD) {
        row->set("type", "GROUP_LIVES_REWARD");
        row->set("address", shownName(content.name));
        act("onClaimed", &InboxManager::claimLife);
        // Called once directly and then on each change of lives, whose argument it ignores.
        const auto showRoom = [&its = *row](int) { its.set("canTake", !service<ILivesManager>().hasMaxLives()); };
        service<ILivesManager>().onLivesChanged.add(row.get(), showRoom);
        showRoom(0);
        return row;
    }
    row->set("type", "GLOBAL_MESSAGE");
    row->set("address", content.from);
    row->set("message", content.text);
    row->set("summary", firstWords(content.text));
    row->set("messageRead", message.status == InboxMessageStatuses::READ);
    row->set("askForDelete", false);
    ask("onItemDelete", true);
    ask("onItemDeleteCancel", false);
    act("onItemDeleteConfirm", &InboxManager::deleteMessage);
    act("onItemClick", &InboxManager::openMessage);
    return row;
}

void InboxManager::openMessage(InboxContext& inbox, const std::string& id, const Row& row) {
    run("showMessagePopup");
    // The manager owns this context, so it outlasts an inbox that a sync replaces while the popup
    // is open.
    for (const std::string_view key : {"address", "message"}) currentMessage->set(key, (*row)[key]);
    inbox.set("currentMessage", currentMessage);
    changeMessageStatus(id, InboxMessageStatuses::READ);
    row->set("messageRead", true);
    calculateUnreadMessages(inbox);
}

void InboxManager::deleteMessage(InboxContext& inbox, const std::string& id, const Row& row) {
    changeMessageStatus(id, InboxMessageStatuses::DELETED);
    inbox.messages->Remove(row);
    // Starts the short pause in which act() ignores taps on the rows that moved up.
    rowLeftAt = engine().clock.time;
    calculateUnreadMessages(inbox);
}

void InboxManager::claimLife(InboxContext& inbox, const std::string& id, const Row& row) {
    // With full lives nothing happens and the message stays for later.
    if (service<ILivesManager>().hasMaxLives()) return;
    service<ILivesManager>().addLife();
    GameSession::Instance()->uploadUserData(); // saves the life
    // Marks the message as deleted, so that the list built at the next sync doesn't offer the life
    // again.
    deleteMessage(inbox, id, row);
    SoundManager::play(ScreenSoundKeys::LIFE_GAINED);
    if (auto* wallet = scene::first<TopWalletPanel>()) wallet->livesButton->setAnimatorTrigger("Hit");
}
