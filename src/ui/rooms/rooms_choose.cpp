/*
 * Builds the page of rooms. After sign-in the manager binds the widgets, lets the player's room
 * data fill in its defaults and hands it to the grid. The grid makes a poster for each room the
 * player has, then for the named ones still to come, and scrolls to the room in progress. A click
 * on a poster enters the room by its number.
 */
#include "ui/rooms/rooms_choose.h"

#include "core/app_services.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/binding/data_bind_context.h"
#include "ui/rooms/room_manager.h"

#include <algorithm>

// A poster

void RoomView::describe(Description<RoomView>& d) {
    d.fields<&RoomView::closedImage, &RoomView::lockImage, &RoomView::light, &RoomView::roomImage, &RoomView::roomButton,
             &RoomView::title, &RoomView::progress, &RoomView::progressFigure, &RoomView::progressFill, &RoomView::finished>()
        .operations<&RoomView::onRoomButtonClicked>();
}

const Picture* RoomView::posterOf(const RoomData& room) { return resources::picture(concat(ROOM_IMAGES_PATH, room.name)); }

void RoomView::init(const RoomData& room, std::string name) {
    setupOpenCloseState(room);
    showProgress(room);
    roomImage->picture = posterOf(room);
    title->text = std::move(name);
    title->colour.a = room.isOpen ? 1 : .6f;
}

void RoomView::setupOpenCloseState(const RoomData& room) {
    number = room.number;
    closedImage->setActive(!room.isOpen);
    roomButton->usable = room.isOpen;
    lockImage->setActive(room.isLocked);
}

void RoomView::showProgress(const RoomData& room) {
    const bool isFinished = rooms::isFinished(room);
    // A room without an asset list of its own takes its number of boxes from rooms::boxesOf().
    // With 2 stars and 8 boxes the figure reads "2 / 8" and the bar is filled to 0.25; with no
    // boxes it stays empty instead of dividing by zero.
    const std::size_t boxes = room.roomAssets.empty() ? rooms::boxesOf(room.number).size() : room.roomAssets.size();
    finished->setActive(isFinished);
    for (const Ref<Object>& sign : {progress, light}) sign->setActive(room.isOpen && !isFinished);
    progressFigure->text = concat(room.stars, " / ", boxes);
    progressFill->filled = boxes == 0 ? 0 : static_cast<float>(room.stars) / static_cast<float>(boxes);
}

void RoomView::onRoomButtonClicked() { rooms::enter(number); }

// All of them

void RoomsChooseGrid::describe(Description<RoomsChooseGrid>& d) { d.needs<Grid>(); }

void RoomsChooseGrid::init(const RoomsData& roomsToShow) {
    const std::vector<std::string> names = rooms::names();
    // Rooms count from 1 and names from 0, so room 3 takes names[2]. A number outside the list
    // gets a plain "Room 9".
    const auto nameOf = [&](int number) {
        return number > 0 && number <= std::ssize(names) ? names[static_cast<std::size_t>(number) - 1] : concat("Room ", number);
    };
    int last = 0, place = 0;
    for (const auto& [number, room] : roomsToShow.roomsData) {
        createRoom(room, nameOf(last = number));
        // If several rooms are open and unfinished, the last one wins. If there is none,
        // inProgress keeps its value, at first 0, the first poster.
        if (room.isOpen && !rooms::isFinished(room)) inProgress = place;
        ++place;
    }
    const int count = static_cast<int>(names.size());
    // Goes on after the player's last room: with last = 4 and 6 names it adds 5 and 6. The clamp
    // lets an empty list start at 1 and adds nothing when the player is past the last name.
    for (int next = std::clamp(last, 0, count) + 1; next <= count; ++next)
        createRoom({.name = std::to_string(next), .number = next}, concat("Room ", next));
    fit();
}

void RoomsChooseGrid::fit() {
    auto* grid = get<Grid>();
    // n columns need n cells but only n - 1 gaps, so one gap is added to the width. With width
    // 1000, cells of 240 and gaps of 20, 1020 / 260 gives 3 columns. At least one is kept, as the
    // next line divides by it.
    grid->columns = std::max(1, static_cast<int>((get<Rect>()->size().x + grid->gap.x) / (grid->cellSize.x + grid->gap.x)));
    // The integer division is meant: place 7 in 3 columns lies in row 2, with two rows above it.
    const float above = static_cast<float>(inProgress / grid->columns) * (grid->cellSize.y + grid->gap.y);
    auto* list = object().parent()->get<ScrollView>();
    const float hidden = get<Rect>()->size().y - list->get<Rect>()->size().y;
    // Place 1 is the top and 0 the bottom. With 200 above and 800 hidden it becomes 0.75; rows
    // near the end stop at 0. A grid that fits is not scrolled.
    if (hidden > 0) list->setPlace({0, 1 - std::min(1.f, above / hidden)});
}

void RoomsChooseGrid::createRoom(const RoomData& room, std::string name) {
    instantiate("Prefabs/UI/Rooms/RoomView", &object())->get<RoomView>()->init(room, std::move(name));
}

// The page

void RoomsChooseManager::describe(Description<RoomsChooseManager>& d) {
    d.fields<&RoomsChooseManager::uiRoot, &RoomsChooseManager::grid, &RoomsChooseManager::words>()
        .operations<&RoomsChooseManager::goBack>();
}

Routine RoomsChooseManager::initGrid() {
    co_await until([] { return GameSession::Instance()->isAuthProcessComplete(); });
    DataBindContext& model = service<IModel>().getRootContext();
    model.setUIRoot(uiRoot.get());
    model.notifyAll();
    RoomsData& roomsData = service<IPlayerPersistenceManager>().player()->roomsData;
    // Runs before the data is read, both for the words here and for the posters.
    roomsData.checkDefaultValue();
    if (!rooms::roomToFurnish(roomsData))
        words->text = "Every room is finished. Come and look around!";
    else if (GameSession::Instance()->GetStars() > 0)
        words->text = "Tap the glowing room to furnish it!";
    grid->init(roomsData);
}

void RoomsChooseManager::goBack() { service<ISceneDataManager>().LoadScene(Scenes::TransitionScene); }
