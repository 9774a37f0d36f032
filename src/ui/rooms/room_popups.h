// The popups of a room.
#pragma once

#include "core/player_data.h"
#include "engine/widgets.h"
#include "ui/popups/popup_managers.h"

class NotEnoughStarsPopup : public BasePopup {}; // its button leads to a level

class BoxUnpackedPopup : public BasePopup { // a few words that go by themselves
public:
    static void describe(Description<BoxUnpackedPopup>& d);
    Ref<Text> title, words;
    void setText(std::string_view ofTitle, std::string text);
    void animationEnded() { object().setActive(false); }
};

class SetItemsPopupItem : public Component {
public:
    static void describe(Description<SetItemsPopupItem>& d);
    Ref<Sprite> image;
    void setImageSprite(const Picture* picture) { image->picture = picture; }
    void changeItemStatus(bool isShown) { object().setActive(isShown); }
};

class SetItemsPopup : public BasePopup { // what the box brought and isn't in the room yet; the first of it is placed next
public:
    static void describe(Description<SetItemsPopup>& d);
    std::vector<Ref<SetItemsPopupItem>> slots;
    Ref<Text> words;
    Event<std::vector<RoomAsset>()> getRoomAssets;
    Event<const Sprite*(const std::string& id)> getRoomRenderer;
    Event<void(const std::string& id)> activateRoomItem;

    void onButtonClicked();
    void hiddingComplete() override;

protected:
    void enabled() override;

private:
    const Picture* pictureOf(const std::string& id) const;
    std::string idToPlace;
    bool isConfirmed = false;
};

// The popups of the rooms' screens. What the wallet leads to opens here, as it does in the lobby.
class Room_Popup_Manager : public BasePopupManager {
public:
    static void describe(Description<Room_Popup_Manager>& d);
    Ref<class TopWalletPanel> wallet;

    void showPopup(std::string_view popupName); // "NotEnoughStarsPopup", "SetItemsPopup" or "BoxUnpackedPopup"
    using BasePopupManager::showPopup;

protected:
    void created() override;
    void enabled() override;

private:
    template <class T> void addCommand(std::string key);
};
