/*
 * The popups of the room scene and the manager that connects them. SetItemsPopup offers the things
 * that can be placed next, and reports the player's consent only after it has closed. The manager
 * ties events to the wallet panel, sends a player who is short of stars to a level or to more
 * lives, and publishes commands in the root data context under string keys, through which other
 * interface parts can open popups.
 */
#include "ui/rooms/room_popups.h"

#include "core/session.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/binding/data_bind_context.h"
#include "ui/lobby/settings_popup.h"
#include "ui/popups/small_popups.h"
#include "ui/wallet/more_lives_popup.h"
#include "ui/wallet/top_wallet_panel.h"

#include <algorithm>

void BoxUnpackedPopup::describe(Description<BoxUnpackedPopup>& d) {
    d.is<BasePopup>()
        .fields<&BoxUnpackedPopup::title, &BoxUnpackedPopup::words, &BoxUnpackedPopup::poster>()
        .operations<&BoxUnpackedPopup::animationEnded>();
}

void BoxUnpackedPopup::setText(std::string_view ofTitle, std::string text, const Picture* ofNextRoom) {
    title->text = ofTitle;
    words->text = std::move(text);
    poster->picture = ofNextRoom;
    // Without a next room the poster disappears, so no empty picture is left.
    poster->object().setActive(ofNextRoom);
}

// What comes next

void SetItemsPopupItem::describe(Description<SetItemsPopupItem>& d) { d.fields<&SetItemsPopupItem::image>(); }

void SetItemsPopup::describe(Description<SetItemsPopup>& d) {
    d.is<BasePopup>()
        .fields<&SetItemsPopup::slots, &SetItemsPopup::title, &SetItemsPopup::panel>()
        .operations<&SetItemsPopup::onButtonClicked>();
}

void SetItemsPopup::setItems(const std::vector<const Picture*>& pictures, const Object* justPlaced) {
    // Slots without a picture are switched off, and pictures beyond the number of slots aren't
    // shown.
    for (std::size_t i = 0; i < slots.size(); ++i) {
        slots[i]->object().setActive(i < pictures.size());
        if (i < pictures.size()) slots[i]->image->picture = pictures[i];
    }
    // Without a thing just placed the box is new, whatever the number of pictures.
    title->text = !justPlaced ? "Unpacked!" : pictures.size() == 1 ? "One more!" : "And more!";
    constexpr float COVERED = 400; // canvas units at the lower edge
    // The panel makes way for the thing just placed. On a canvas 1080 high, a thing at .3 of the
    // screen is at 324, below 400, so the panel goes to the top; at .5 it is at 540 and the panel
    // stays at the bottom.
    stand(justPlaced && Camera::main()->toViewport(justPlaced->position()).y * Canvas::size().y < COVERED);
}

void SetItemsPopup::stand(bool isAtTop) {
    constexpr float AT_BOTTOM = 176, BELOW_WALLET = -350;
    // Both anchors move to the same edge, and the position counts from there: 176 up from the
    // lower one or 350 down from the upper one.
    panel->anchorMin.y = panel->anchorMax.y = isAtTop ? 1 : 0;
    panel->position.y = isAtTop ? BELOW_WALLET : AT_BOTTOM;
}

void SetItemsPopup::onButtonClicked() {
    // A tap while the popup isn't open must not confirm anything.
    if (!isOpen()) return;
    // Set before hide(), since hiddingComplete() reads it.
    isConfirmed = true;
    hide();
}

void SetItemsPopup::hiddingComplete() {
    BasePopup::hiddingComplete();
    // Raised after the base class has finished closing, so a listener can go on from a closed
    // popup. Clearing the flag keeps a later closing without the button from counting as consent.
    if (std::exchange(isConfirmed, false)) activateRoomItem();
}

// All of them

void Room_Popup_Manager::describe(Description<Room_Popup_Manager>& d) { d.fields<&Room_Popup_Manager::wallet>(); }

void Room_Popup_Manager::created() {
    showFakeTopPanel.add(this, [this](bool withLives) { wallet->showHideFakeTopPanel(true, withLives); });
    hideFakeTopPanel.add(this, [this] { wallet->showHideFakeTopPanel(false, false); });
    // Not every scene has to contain this popup.
    if (auto* popup = object().find<NotEnoughStarsPopup>()) popup->successCallback.add(this, &Room_Popup_Manager::onPlayForStars);
}

void Room_Popup_Manager::onPlayForStars() {
    // A level needs a life, so without one the player is offered lives first.
    if (GameSession::Instance()->GetLives() > 0)
        ShowStartLevelPopup();
    else
        showPopup<MoreLivesPopup>();
}

void Room_Popup_Manager::enabled() {
    BasePopupManager::enabled();
    addCommand<MoreLivesPopup>("showLivesPopup");
    addCommand<SettingsPopup>("showSettingsPopup");
}

template <class T> void Room_Popup_Manager::addCommand(std::string key) {
    // The command is stored in the root context and not in this manager, so it holds a Ref and
    // checks it before each use.
    service<IModel>().getRootContext().set(key, command([self = Ref(this)](const std::any&) {
                                               if (self) self->showPopup<T>();
                                           }));
}
