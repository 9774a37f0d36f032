// The page of all rooms: a poster for each.
#pragma once

#include "core/player_data.h"
#include "ui/lobby/page_layout.h"

class RoomView : public Component { // a poster
public:
    static constexpr std::string_view ROOM_IMAGES_PATH = "Prefabs/RoomScene/RoomPosters/Rooms/";
    static void describe(Description<RoomView>& d);
    Ref<Object> closedImage, lockImage, light;
    Ref<Sprite> roomImage;
    Ref<Button> roomButton;
    Ref<Text> title, progressFigure;
    Ref<Object> progress, finished;
    Ref<Sprite> progressFill;

    static const Picture* posterOf(const RoomData& room);
    void init(const RoomData& room, std::string name);
    void onRoomButtonClicked();

private:
    void setupOpenCloseState(const RoomData& room);
    void showProgress(const RoomData& room);
    int number = 1;
};

class RoomsChooseGrid : public FollowsScreen { // it shows the row of the room in progress
public:
    static void describe(Description<RoomsChooseGrid>& d);
    void init(const RoomsData& roomsToShow); // the player's, then those still to come

protected:
    void fit() override;

private:
    void createRoom(const RoomData& room, std::string name);
    int inProgress = 0; // its place
};

class RoomsChooseManager : public Component {
public:
    static void describe(Description<RoomsChooseManager>& d);
    Ref<Object> uiRoot; // its widgets show the game's data
    Ref<RoomsChooseGrid> grid;
    Ref<Text> words;
    void goBack();

protected:
    void started() override { start(initGrid()); }

private:
    Routine initGrid();
};
