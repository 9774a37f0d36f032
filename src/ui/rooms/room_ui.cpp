/*
 * Switches a room's bars on and off through one flag, isUsable, which also tells others whether
 * the screen is free, and opens the popup before a level when Play is clicked.
 */
#include "ui/rooms/room_ui.h"

#include "core/session.h"
#include "engine/templates.h"
#include "ui/lobby/map_panels.h"
#include "ui/rooms/room_box.h"
#include "ui/rooms/room_popups.h"
#include "ui/wallet/top_wallet_panel.h"

void RoomUIManager::describe(Description<RoomUIManager>& d) {
    d.is<TransitionGUIManager>()
        .fields<&RoomUIManager::toolsPanel, &RoomUIManager::popupsManager, &RoomUIManager::box, &RoomUIManager::star>();
}

void RoomUIManager::created() { bottomPanel->playButtonClicked.add(this, &RoomUIManager::onPlayButtonClicked); }

void RoomUIManager::update(float) {
    // Set again on every update, because the number of lives can change while isUsable stays the
    // same. That is why changeEnableUIelementsStatus() leaves this panel out.
    bottomPanel->setUIPanelElementsStatus(isUsable && GameSession::Instance()->GetLives() > 0);
    bottomPanel->get<Animator>()->set("away", !isUsable);
}

void RoomUIManager::changeEnableUIelementsStatus(bool newStatus) {
    isUsable = newStatus;
    topPanel->setUIPanelElementsStatus(isUsable);
    toolsPanel->setUIPanelElementsStatus(isUsable);
}

void RoomUIManager::onPlayButtonClicked() {
    if (GameSession::Instance()->GetLives() > 0) popupsManager->ShowStartLevelPopup();
}
