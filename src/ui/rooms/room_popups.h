// The popups of a room.
#pragma once

#include "engine/widgets.h"
#include "ui/popups/popup_managers.h"

class NotEnoughStarsPopup : public BasePopup {}; // its button leads to a level

class BoxUnpackedPopup : public BasePopup { // a few words that go by themselves
public:
    static void describe(Description<BoxUnpackedPopup>& d);
    Ref<Text> title, words;
    Ref<Sprite> poster;
    void setText(std::string_view ofTitle, std::string text, const Picture* ofNextRoom = nullptr);
    void animationEnded() { object().setActive(false); }
};

class SetItemsPopupItem : public Component {
public:
    static void describe(Description<SetItemsPopupItem>& d);
    Ref<Sprite> image;
};

class SetItemsPopup : public BasePopup { // what the box brought and isn't in the room yet; the first of it is placed next
public:
    static void describe(Description<SetItemsPopup>& d);
    std::vector<Ref<SetItemsPopupItem>> slots;
    Ref<Text> title;
    Ref<Rect> panel;
    Event<void()> activateRoomItem; // when it has gone

    void setItems(const std::vector<const Picture*>& pictures, const Object* justPlaced = nullptr); // which stays in sight
    void onButtonClicked();
    void hiddingComplete() override;

private:
    void stand(bool isAtTop);
    bool isConfirmed = false;
};

// The popups of the rooms' screens. What the wallet leads to opens here, as it does in the lobby.
class Room_Popup_Manager : public BasePopupManager {
public:
    static void describe(Description<Room_Popup_Manager>& d);
    Ref<class TopWalletPanel> wallet;

protected:
    void created() override;
    void enabled() override;

private:
    void onPlayForStars();
    template <class T> void addCommand(std::string key);
};
