/*
 * Leads the player through furnishing a room as a chain of events and coroutines. Once sign-in is
 * complete, the widgets are bound to the game's data and the room is set up. A click on the add
 * button shows the box, a click on the box spends a star, the open box asks for the popup of
 * waiting items, and that popup has one item placed before goOnWithBox() decides whether to show
 * the rest or end. What still waits is read from the room's asset list each time, so a box left
 * half unpacked can be taken up again.
 */
#include "ui/rooms/room_scene_manager.h"

#include "core/app_services.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/binding/data_bind_context.h"
#include "ui/lobby/map_panels.h"
#include "ui/rooms/lamp_lighting.h"
#include "ui/rooms/pets.h"
#include "ui/rooms/room_box.h"
#include "ui/rooms/room_data_manager.h"
#include "ui/rooms/room_effects.h"
#include "ui/rooms/room_manager.h"
#include "ui/rooms/room_move.h"
#include "ui/rooms/room_popups.h"
#include "ui/rooms/room_ui.h"
#include "ui/rooms/rooms_choose.h"
#include "ui/wallet/top_wallet_panel.h"

#include <algorithm>
#include <array>
#include <utility>

namespace {
constexpr std::array<std::pair<std::string_view, const char*>, 3> PRAISES{{{"Lovely!", "That looks better already."},
                                                                           {"How pretty!", "As if it had always been here."},
                                                                           {"Well chosen!", "The room feels cosier now."}}};
constexpr float PLAY_ALONE = -232; // from the right edge
}

void RoomSceneManager::describe(Description<RoomSceneManager>& d) {
    d.fields<&RoomSceneManager::uiRoot>().operations<&RoomSceneManager::loadLobbyScene>();
}

// The lookups come first, since the subscriptions below go through ui. The box and the popup know
// nothing of this class: they raise events, and the order of the steps is decided here.
void RoomSceneManager::created() {
    ui = object().find<RoomUIManager>();
    movement = object().find<RoomMoveManager>();
    data = object().find<RoomDataManager>();
    effects = object().find<RoomEffectsManager>();
    lamps = object().find<LampLighting>();

    ui->bottomPanel->addItemClicked.add(this, &RoomSceneManager::onAddItemClicked);
    ui->box->onBoxClickedAction.add(this, [this] { start(openBox()); });
    ui->box->onShowPopupAction.add(this, [this] { goOnWithBox(); });
    auto* items = ui->popupsManager->object().find<SetItemsPopup>();
    items->activateRoomItem.add(this, [this] { start(placeNextItem()); });
}

// To the room and back

Routine RoomSceneManager::enterRoom() {
    // Everything below reads the player's profile, so it waits until sign-in has ended.
    co_await until([] { return GameSession::Instance()->isAuthProcessComplete(); });
    DataBindContext& model = service<IModel>().getRootContext();
    // The root is set before notifyAll(), so that the widgets below it are among those told of the
    // current values.
    model.setUIRoot(uiRoot.get());
    model.notifyAll();
    if (Object* room = data->init()) {
        movement->initRoomTransform(*room);
        if (const auto* pet = room->find<PetController>()) movement->moveToSpeaker(pet->object()).complete();
    }
    changeUIElementsStatus(true);

    // With no star left, onAddItemClicked() would lead only to NotEnoughStarsPopup, even though
    // things already paid for are waiting. Such a box is therefore resumed here, without a click.
    if (GameSession::Instance()->GetStars() > 0 || data->isPreviousStarFullUsed()) co_return;
    changeUIElementsStatus(false); // the last star paid for a box whose things were never placed
    goOnWithBox();
}

void RoomSceneManager::loadLobbyScene() {
    if (!GameSession::Instance()->isReady) return;
    // Set before the scene is loaded, so that the value is in place when loading begins.
    service<IModel>().getRootContext().set("preloader", "back"); // the first picture is for those who come from outside
    service<ISceneDataManager>().LoadScene(Scenes::Lobby);
}

// Besides switching the bars, this brings the add button and its price up to date, so it has to
// run again after stars or items have changed. A finished room loses the add button, and Play
// moves to its own place.
void RoomSceneManager::changeUIElementsStatus(bool isUsable) {
    ui->changeEnableUIelementsStatus(isUsable);
    const bool isFinished = rooms::isFinished(data->room());
    ui->toolsPanel->addItemsButton->object().setActive(!isFinished);
    if (isFinished) ui->bottomPanel->playLevelButton->get<Rect>()->position.x = PLAY_ALONE;
    // Things that wait from the last star cost nothing more. With 0 stars and one such thing
    // unplaced, the full star is still shown.
    const bool isPaid = GameSession::Instance()->GetStars() > 0 || !data->isPreviousStarFullUsed();
    ui->toolsPanel->price->picture = resources::picture(isPaid ? "View/Textures/UI/star" : "View/Textures/UI/star_empty");
}

// A box

void RoomSceneManager::onAddItemClicked() {
    if (GameSession::Instance()->GetStars() <= 0) return static_cast<void>(ui->popupsManager->showPopup<NotEnoughStarsPopup>());
    // A new star is needed only when all that the last one brought is in place; otherwise the
    // click goes on with the old box and spends nothing.
    const bool needsBox = data->isPreviousStarFullUsed();
    if (needsBox && data->isAllStarsUsed()) return; // the room is finished
    changeUIElementsStatus(false);
    movement->dragComponent->onStopDragging(); // the star flies to a place on the screen
    if (needsBox)
        ui->box->show();
    else
        goOnWithBox();
}

Routine RoomSceneManager::openBox() { // which then asks for its items to be shown
    // The star is spent and credited to the room before its flight, so the data doesn't depend on
    // the animation reaching its end.
    GameSession::Instance()->useStarOnRoom();
    data->addStarToRoom();
    co_await ui->star->startFly(ui->topPanel->getTopPanelStarPosition());
    ui->box->openBox();
}

void RoomSceneManager::goOnWithBox(const Object* justPlaced) {
    std::vector<const Picture*> waiting;
    // The list's order is kept, and placeNextItem() takes the first item without status from the
    // same list. The first picture in the popup is thus the thing that is placed next.
    for (const RoomAsset& item : data->getRoomAssets())
        if (!item.status) waiting.push_back(data->getPicture(item.id));
    if (!waiting.empty()) {
        ui->popupsManager->object().find<SetItemsPopup>()->setItems(waiting, justPlaced);
        ui->popupsManager->showPopup<SetItemsPopup>();
        return;
    }
    // Nothing waits in two cases: the list is empty, which only gives the controls back, or each
    // item in it is placed, which ends the box with a message.
    if (data->getRoomAssets().empty()) return changeUIElementsStatus(true); // there was no such box
    start(tellThatBoxIsUnpacked());
}

Routine RoomSceneManager::placeNextItem() {
    constexpr float TIME_TO_ADMIRE = 1;
    const std::vector<RoomAsset>& items = data->getRoomAssets();
    const auto next = std::ranges::find(items, false, &RoomAsset::status);
    if (next == items.end()) co_return; // another profile has just come
    // The id is copied because items refers to the data manager's own list, which may change while
    // this routine is suspended.
    const std::string id = next->id;
    Object* item = data->getOpenAssetObject(id);
    if (item) {
        const Tween travel = movement->moveToAssset(*item);
        // The dust is given the camera's travel, and the item stays hidden until the flight has
        // ended. Dragging is then released without waiting for it, while the item appears.
        co_await effects->fairyDust->flyTo(item->position(), travel);
        movement->start(movement->unblockDragging());
        data->showAsset(id);
        if (auto* thing = item->get<RoomThing>()) thing->takePlace();
        // Only the thing that finishes the room can get here with both conditions true. The dark
        // it brings is what tellThatBoxIsUnpacked() later finds with isDark() and ends with
        // endStory().
        if (rooms::isFinished(data->room()) && LampLighting::fits(*data->place)) lamps->goDark(*data->place, *item);
        co_await effects->showPuff(item);
        co_await seconds(TIME_TO_ADMIRE);
    } else
        engine().log.error(concat("[RoomSceneManager] the room's picture has no ", id));
    goOnWithBox(item);
}

Routine RoomSceneManager::tellThatBoxIsUnpacked() {
    GameSession::Instance()->uploadUserData();
    auto* popup = ui->popupsManager->object().find<BoxUnpackedPopup>();
    auto* pet = data->place->find<PetController>();
    if (!rooms::isFinished(data->room())) {
        // The room's star count picks the praise in turn: with 4 stars, 4 % 3 = 1 gives "How
        // pretty!", and with 6 it starts over at "Lovely!".
        const auto& [title, words] = PRAISES[static_cast<std::size_t>(data->room().stars) % PRAISES.size()];
        popup->setText(title, words);
        if (pet) co_await movement->moveToSpeaker(pet->object());
    } else {
        if (lamps->isDark())
            co_await endStory(pet);
        else
            co_await effects->shineOver(data->place.get());
        // A null result means that no room is left to furnish, hence the other text and no poster.
        if (const RoomData* next = rooms::roomToFurnish(service<IPlayerPersistenceManager>().player()->roomsData))
            popup->setText("All done!", "This room is finished.\nThe next one is waiting for you!", RoomView::posterOf(*next));
        else
            popup->setText("All done!", "Every room is finished.\nThe whole lane shines!");
    }
    changeUIElementsStatus(true);
    ui->popupsManager->showPopup<BoxUnpackedPopup>();
    if (!pet || rooms::isFinished(data->room())) co_return;
    // The pet speaks only after the popup has been switched off, which BoxUnpackedPopup does when
    // its animation ends.
    co_await until([popup] { return !popup->isActive(); });
    if (ui->isFree()) pet->speak(); // the next box may be open already
}

// Lights the lamps and lets the pet say three lines, about 3 * (2.8 + 0.3) = 9.3 seconds in all.
// Without a pet the lines are skipped, but the lamps are still lit and the stage cleared. Dragging
// is blocked throughout and must be released at the end.
Routine RoomSceneManager::endStory(PetController* pet) {
    constexpr float READING_TIME = 2.8f, BREATH = .3f;
    movement->dragComponent->setBlocked(true);
    co_await lamps->lightUp();
    for (const char* line : {"See all these lights?", "Each was once your star.", "Welcome home!"}) {
        if (!pet) break;
        pet->say(line);
        co_await seconds(READING_TIME);
        pet->hideDilog();
        co_await seconds(BREATH);
    }
    lamps->clearStage(false);
    movement->dragComponent->setBlocked(false);
}
