// What the lobby and the rooms have at the edges of their screens.
#pragma once

#include "engine/widgets.h"

class PlayLevelButton : public Component { // the big green one
public:
    static void describe(Description<PlayLevelButton>& d);
    Ref<Button> button;
    Ref<Text> levelLabel;
    void setLevel(int level);
    void setUIPanelElementsStatus(bool isUsable) { button->usable = isUsable; }
};

class BottomMapPanel : public Component {
public:
    static void describe(Description<BottomMapPanel>& d);
    Ref<PlayLevelButton> playLevelButton;
    Event<void()> playButtonClicked, addItemClicked;

    void PlayButtonClicked() { playButtonClicked(); }
    void onAddItemClicked() { addItemClicked(); }
    void changePlayButtonState(bool isShown) { playLevelButton->object().setActive(isShown); }
    void setUIPanelElementsStatus(bool isUsable) { playLevelButton->setUIPanelElementsStatus(isUsable); }
};

class BottomLeftPartPanel : public Component { // tools for the rooms
public:
    static void describe(Description<BottomLeftPartPanel>& d);
    Ref<Button> addItemsButton, roomsButton, backButton;
    Ref<Sprite> price; // of an item

    void onRoomsButtonClicked();
    void setUIPanelElementsStatus(bool isUsable);
};

class MapScroll : public Component { // how far the map can be pulled over its ends, as a share of its way
public:
    static void describe(Description<MapScroll>& d);
    float minPos = -.7f, maxPos = 1.7f;

protected:
    void started() override;

private:
    void ListenerMethod(Vec2 place);
    Vec2 prevPos;
};
