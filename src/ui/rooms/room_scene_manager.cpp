#include "ui/rooms/room_scene_manager.h"

#include "core/app_services.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/binding/data_bind_context.h"
#include "ui/lobby/map_panels.h"
#include "ui/rooms/pets.h"
#include "ui/rooms/room_data_manager.h"
#include "ui/rooms/room_effects.h"
#include "ui/rooms/room_manager.h"
#include "ui/rooms/room_move.h"
#include "ui/rooms/room_popups.h"
#include "ui/rooms/room_ui.h"

void RoomSceneManager::describe(Description<RoomSceneManager>& d) {
    d.fields<&RoomSceneManager::uiRoot>().operations<&RoomSceneManager::loadLobbyScene>();
}

void RoomSceneManager::created() {
    ui = object().find<RoomUIManager>();
    movement = object().find<RoomMoveManager>();
    data = object().find<RoomDataManager>();
    effects = object().find<RoomEffectsManager>();

    ui->addItemClicked.add(this, &RoomSceneManager::onAddItemClicked);
    ui->boxClicked.add(this, &RoomSceneManager::onBoxClicked);
    ui->starFlyEnd.add(this, &RoomSceneManager::onNewAssetShown);
    auto* placing = ui->popupsManager->object().find<SetItemsPopup>();
    placing->getRoomAssets.add(this, [this] { return data->getRoomAssets(); });
    placing->getRoomRenderer.add(this, [this](const std::string& id) { return data->getSpriteRenderer(id); });
    placing->activateRoomItem.add(this, &RoomSceneManager::onActivateRoomItem);

    data->roomInited.add(movement, &RoomMoveManager::initRoomTransform);
    movement->moveToAssetStarted.add(this, &RoomSceneManager::onMoveToAssetStarted);
    movement->cameraMoveToAssetFinished.add(effects, &RoomEffectsManager::cameraMoveToAssetFinished);
    movement->fairyDustMoveToAssetFinished.add(this, &RoomSceneManager::onDustMoveToAssetFinished);
    effects->dustFlyEnded.add(movement, &RoomMoveManager::dustFlyEnded);
    effects->puffEffectEnded.add(this, &RoomSceneManager::onNewAssetShown);
}

// To the room and back

void RoomSceneManager::started() { start(waitForSession()); }

Routine RoomSceneManager::waitForSession() {
    co_await until([] { return GameSession::Instance()->isReady && GameSession::Instance()->isAuthProcessComplete(); });
    initScene();
}

void RoomSceneManager::initScene() {
    DataBindContext& model = service<IModel>().getRootContext();
    model.setUIRoot(uiRoot.get());
    model.notifyAll();
    data->init();
    changeUIElementsStatus(true);
    service<IPlayerPersistenceManager>().onSetPlayerData.add( // another profile has rooms of its own
        this, [](PlayerData&) { rooms::enter(service<IRoomManager>().currentRoomNumber()); });
}

void RoomSceneManager::loadLobbyScene() {
    if (GameSession::Instance()->isReady) service<ISceneDataManager>().LoadScene(Scenes::Lobby);
}

void RoomSceneManager::changeUIElementsStatus(bool isUsable) {
    ui->changeEnableUIelementsStatus(isUsable);
    ui->toolsPanel->addItemsButton->object().setActive(!rooms::isFinished(data->room()));
}

// A box

void RoomSceneManager::onAddItemClicked() {
    if (GameSession::Instance()->GetStars() <= 0) return ui->showPopup("NotEnoughStarsPopup");
    const bool needsBox = data->isPreviousStarFullUsed();
    if (needsBox && data->isAllStarsUsed()) return; // the room is finished
    changeUIElementsStatus(false);
    movement->dragComponent->onStopDragging(); // the star flies to a place on the screen
    if (needsBox)
        ui->showRoomBox();
    else
        ui->showPopup("SetItemsPopup");
}

void RoomSceneManager::onBoxClicked() {
    GameSession::Instance()->useStarOnRoom();
    data->addStarToRoom();
}

// A thing

void RoomSceneManager::onActivateRoomItem(const std::string& assetId) {
    if (Object* asset = data->getOpenAssetObject(assetId)) return movement->moveToAssset(*asset, assetId);
    engine().log.error(concat("[RoomSceneManager] the room's picture has no ", assetId));
    onNewAssetShown();
}

void RoomSceneManager::onMoveToAssetStarted(Object& asset) {
    effects->changeFairyDustState(true);
    effects->setFairyDustTargetPosition(asset.position());
}

void RoomSceneManager::onDustMoveToAssetFinished(Object& asset, const std::string& assetId) {
    effects->changeFairyDustState(false);
    effects->activatePuffEffect(asset);
    data->showAsset(assetId);
    if (auto* thing = asset.get<RoomThing>()) thing->takePlace();
}

void RoomSceneManager::onNewAssetShown() {
    if (!data->isPreviousStarFullUsed()) return ui->showPopup("SetItemsPopup");
    changeUIElementsStatus(true);
    if (!data->getRoomAssets().empty()) tellThatBoxIsUnpacked(); // none: there was no such box
}

void RoomSceneManager::tellThatBoxIsUnpacked() {
    auto* popup = ui->popupsManager->object().find<BoxUnpackedPopup>();
    if (!rooms::isFinished(data->room()))
        popup->setText("Lovely!", "Everything has found its place.");
    else if (rooms::openNextRoom(service<IPlayerPersistenceManager>().player()->roomsData))
        popup->setText("All done!", "This room is finished.\nThe next one is waiting for you!");
    else
        popup->setText("All done!", "This room is finished.\nMore rooms are on their way!");
    ui->showPopup("BoxUnpackedPopup");
    if (auto* pet = data->place->find<PetController>()) pet->speak();
}
