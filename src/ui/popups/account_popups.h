// What the game server may ask of a player who signs in.
#pragma once

#include "engine/drawing.h"
#include "engine/widgets.h"
#include "ui/binding/bind_list.h"
#include "ui/popups/base_popup.h"

class PlayerData;

namespace AccountConflict {
class ConflictPanel : public Component { // one of the two games
public:
    static void describe(Description<ConflictPanel>& d);
    Event<void(bool isRemote)> toggleClicked;
    void setLevelAndCoins(int level, int coins);
    void showRest(const PlayerData& game, const PlayerData& other); // and names or boosters where they differ
    void selectProgress();                                          // its button
    void dropProgress();

protected:
    void created() override;

private:
    void showSelected(bool isSelected);

    bool isRemote = false; // the server's
    Ref<Text> levelLabel, coinsLabel, nameLabel;
    Ref<BindList> belongings;
    Ref<Sprite> checkmarkImage;
    const Picture *picture = nullptr, *selectedPicture = nullptr; // of the card
};
}

class AccountConflictPopup : public BasePopup {
public:
    static void describe(Description<AccountConflictPopup>& d);
    void setupAccounConflictPopup(const PlayerData& localData, const PlayerData& remoteData,
                                  std::function<void(bool isRemoteSelected)> progressSelected);
    void onConfirmClicked();

protected:
    void enabled() override;
    void disabled() override;

private:
    void onProgressSelected(bool isRemote);

    Ref<AccountConflict::ConflictPanel> localPanel, remotePanel;
    Ref<Button> confirmButton;
    bool isRemoteProgressSelected = true, isProgressSelected = false;
    std::function<void(bool isRemoteSelected)> progressSelected;
};

class MandatoryUpdatePopup : public BasePopup {
public:
    static void describe(Description<MandatoryUpdatePopup>& d);
    Ref<Object> picture, news; // the second one when the server tells what is new
    Ref<Text> notes;
    Ref<ScrollView> view; // of the notes
    void setContentData() override;
    void update(float) override;
    void onUpdateClicked(); // leads to the store, and stays
};
