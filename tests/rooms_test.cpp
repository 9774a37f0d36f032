// Stars become furniture: boxes, things that take their places, looking around, and the way from room to room.
#include "core/app_services.h"
#include "engine/page_shelf.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "finger.h"
#include "parts.h"
#include "started_game.h"
#include "ui/lobby/map_panels.h"
#include "ui/popups/start_level_popup.h"
#include "ui/rooms/episode_records.h"
#include "ui/rooms/pets.h"
#include "ui/rooms/room_box.h"
#include "ui/rooms/room_data_manager.h"
#include "ui/rooms/room_effects.h"
#include "ui/rooms/room_manager.h"
#include "ui/rooms/room_move.h"
#include "ui/rooms/room_popups.h"
#include "ui/rooms/room_scene_manager.h"
#include "ui/rooms/rooms_choose.h"
#include "ui/wallet/more_lives_popup.h"

#include <algorithm>

namespace {

class RoomsTest : public StartedGame {
protected:
    void enter(std::string scene = "MapScene") { StartedGame::enter(std::move(scene)); }
    static RoomData& room(int number = 1) { return player().roomsData.roomsData[number]; }
    static void finish(int number) {
        std::vector<RoomAssetsData> boxes = rooms::boxesOf(number);
        for (RoomAssetsData& box : boxes)
            for (RoomAsset& thing : box.assets) thing.status = true;
        const int stars = static_cast<int>(boxes.size());
        room(number) = {.name = std::to_string(number), .number = number, .isOpen = true, .stars = stars, .roomAssets = boxes};
    }
    void press(const Component& widget) { tap(app, widget.object().position()); }
    void addItem() { press(*part<BottomLeftPartPanel>().addItemsButton); }
    void placeNext() {
        press(*scene::find("Place")->get<Button>());
        wait(.3f);
        waitForThing();
    }
    void waitForThing() {
        for (int frame = 0; frame < 600 && !isShown<SetItemsPopup>() && !isShown<BoxUnpackedPopup>(); ++frame) wait(FRAME);
        wait(.5f);
    }
    static int slots() {
        return static_cast<int>(std::ranges::count_if(part<SetItemsPopup>().slots, [](auto& slot) { return slot->isActive(); }));
    }
    static int seen(std::string_view id) { // pieces of that name
        int count = 0;
        for (const Sprite* piece : part<RoomDataManager>().object().findAll<Sprite>())
            count += piece->object().name() == id && piece->isEnabled();
        return count;
    }
    static bool isPetSeen() { // all of it
        const Bounds pet = part<PetController>().object().find<Sprite>()->bounds();
        const auto place = [](float x) { return Camera::main()->toViewport({x, 0}).x; };
        return place(pet.centre.x - pet.size.x / 2) >= 0 && place(pet.centre.x + pet.size.x / 2) <= 1;
    }
    static bool areButtonsSeen() { // at the lower edge
        const Object& button = part<BottomLeftPartPanel>().addItemsButton->object();
        return button.isActive() && Camera::main()->toViewport(button.position()).y > 0;
    }
    static float cameraX() { return Camera::main()->object().position().x; }
};

}

TEST_F(RoomsTest, AStarOpensABoxAndItsThingsTakeTheirPlaces) {
    player().playerStarsManager.AddStars(1);
    enter();
    EXPECT_TRUE(isPetSeen());
    addItem();
    wait(1);
    ASSERT_TRUE(isShown<RoomBox>());
    EXPECT_FALSE(part<BottomLeftPartPanel>().addItemsButton->usable);

    press(*part<RoomBox>().object().find<Button>());
    press(*part<RoomBox>().object().find<Button>());
    EXPECT_EQ(GameSession::Instance()->GetStars(), 0) << "a second tap costs nothing";
    EXPECT_EQ(room().stars, 1);
    wait(3.5f);
    ASSERT_TRUE(isShown<SetItemsPopup>());
    EXPECT_FALSE(isShown<RoomBox>());
    EXPECT_EQ(slots(), 2);
    EXPECT_EQ(seen("101"), 0);

    press(*scene::find("Place")->get<Button>());
    wait(.3f);
    const std::string saved = app.files.read(app.files.dataFolder + "/Player.json").value_or("");
    EXPECT_NE(saved.find(R"("id":"101","status":true)"), std::string::npos) << "before the fairy is there";
    waitForThing();
    EXPECT_EQ(seen("101"), 1);
    EXPECT_EQ(seen("102"), 0);
    EXPECT_EQ(slots(), 1);
    placeNext();
    EXPECT_EQ(seen("102"), 1);
    EXPECT_TRUE(isPetSeen()) << "it speaks";
    EXPECT_FALSE(isShown<SetItemsPopup>());
    EXPECT_TRUE(part<BottomLeftPartPanel>().addItemsButton->usable);
    EXPECT_EQ(part<BottomLeftPartPanel>().price->picture->name, "star_empty") << "the next one needs another star";

    wait(3);
    addItem();
    wait(.5f);
    EXPECT_TRUE(isShown<NotEnoughStarsPopup>());
}

TEST_F(RoomsTest, AThingIsSeenWhileTheNextOneIsOffered) {
    for (const std::string id : {"114", "122"}) { // a picture high on the wall, a basket on the floor
        room() = {.name = "1", .number = 1, .isOpen = true, .stars = 1, .roomAssets = {{"1", {{id, false}, {"123", false}}}}};
        enter();
        placeNext();
        ASSERT_TRUE(isShown<SetItemsPopup>());
        const Rect& tray = *part<SetItemsPopup>().panel;
        const float away = std::abs(tray.object().position().y - scene::find(id)->position().y);
        EXPECT_GT(away, tray.size().y / 2 * Canvas::unit()) << id;
    }
}

TEST_F(RoomsTest, WhatTheLastStarPaidForIsOfferedAgainAfterAKill) {
    player().playerStarsManager.AddStars(1);
    enter();
    addItem();
    wait(1);
    press(*part<RoomBox>().object().find<Button>());
    enter(); // the box was open, and nothing had been placed
    ASSERT_TRUE(isShown<SetItemsPopup>());
    EXPECT_EQ(slots(), 2);
    EXPECT_FALSE(areButtonsSeen()) << "below the tray";
    placeNext();
    EXPECT_EQ(player().uploadDataTime, 0);
    placeNext();
    EXPECT_TRUE(isShown<BoxUnpackedPopup>());
    EXPECT_TRUE(areButtonsSeen());
    EXPECT_GT(player().uploadDataTime, 0) << "the server hears of each furnished box";
    enter();
    EXPECT_FALSE(isShown<SetItemsPopup>());
}

TEST_F(RoomsTest, NoLevelBeginsWithoutALife) {
    enter();
    while (GameSession::Instance()->GetLives() > 0) service<ILivesManager>().removeLife();
    wait(.2f);
    const Button& play = *part<PlayLevelButton>().button;
    EXPECT_FALSE(play.usable);
    press(play);
    EXPECT_FALSE(isShown<StartLevelPopup>());
    addItem();
    wait(.5f);
    part<NotEnoughStarsPopup>().onSuccessClicked();
    wait(1);
    EXPECT_TRUE(isShown<MoreLivesPopup>());
    EXPECT_FALSE(isShown<StartLevelPopup>());
    service<ILivesManager>().setLivesToMax();
    wait(.2f);
    EXPECT_TRUE(play.usable);
}

TEST_F(RoomsTest, WhatStandsInARoomStaysThere) {
    enter();
    room().stars = 7;
    for (RoomAssetsData& box : room().roomAssets)
        for (RoomAsset& thing : box.assets) thing.status = std::stoi(box.star) < 7;
    room().roomAssets[6].assets[0].status = true; // the first of two armchairs
    enter();
    EXPECT_EQ(seen("107"), 1);
    EXPECT_EQ(seen("115"), 1);
    EXPECT_EQ(seen("123"), 0);

    player().playerStarsManager.AddStars(1);
    addItem();
    wait(.5f);
    EXPECT_EQ(slots(), 2);
    placeNext();
    EXPECT_EQ(seen("115"), 2);
    EXPECT_EQ(GameSession::Instance()->GetStars(), 1);
}

TEST_F(RoomsTest, AFinishedRoomOpensTheNextOne) {
    enter();
    room().stars = 10;
    for (RoomAssetsData& box : room().roomAssets)
        for (RoomAsset& thing : box.assets) thing.status = true;
    room().roomAssets.back().assets.back().status = false;
    player().playerStarsManager.AddStars(2);
    addItem();
    wait(.5f);
    placeNext();
    ASSERT_EQ(player().roomsData.roomsData.size(), 2u);
    EXPECT_TRUE(room(2).isOpen);
    EXPECT_EQ(part<BoxUnpackedPopup>().poster->picture, RoomView::posterOf(room(2)));
    part<BottomMapPanel>().onAddItemClicked();
    wait(1);
    EXPECT_FALSE(isShown<RoomBox>());
    EXPECT_FALSE(part<BottomLeftPartPanel>().addItemsButton->isActive());
    EXPECT_EQ(GameSession::Instance()->GetStars(), 2);

    enter("RoomsChooseScene");
    const auto posters = part<RoomsChooseGrid>().object().findAll<RoomView>();
    ASSERT_EQ(posters.size(), rooms::names().size());
    EXPECT_TRUE(posters[0]->finished->isActive());
    press(*posters[1]->roomButton);
    wait(1);
    EXPECT_EQ(scene::name(), "MapScene");
    EXPECT_EQ(part<RoomDataManager>().room().number, 2);
    EXPECT_EQ(seen("200"), 1);
}

TEST_F(RoomsTest, TheLanesLampsLightBeforeTheGreatLantern) {
    constexpr int LANE = 16;
    for (int number = 1; number <= LANE; ++number) finish(number);
    room(LANE).roomAssets.back().assets.back().status = false;
    player().playerStarsManager.AddStars(1);
    service<IRoomManager>().saveRoomData(LANE);
    enter();
    const Object& place = part<RoomDataManager>().object();
    const auto lit = [&](bool areLamps) { // how many things are as bright as by day
        return std::ranges::count_if(place.findAll<RoomThing>(), [&](const RoomThing* thing) {
            return thing->isLamp == areLamps && thing->get<Sprite>()->colour == Colour{};
        });
    };
    const auto lamps = lit(true), others = lit(false);
    addItem();
    wait(.5f);
    press(*scene::find("Place")->get<Button>());
    wait(4.5f);
    EXPECT_EQ(lit(true) + lit(false), 0);
    wait(6);
    EXPECT_EQ(lit(true), lamps - 1) << "all but the great lantern";
    EXPECT_EQ(lit(false), 0);
    waitForThing();
    EXPECT_EQ(lit(true), lamps);
    EXPECT_EQ(lit(false), others);
    EXPECT_TRUE(part<BottomLeftPartPanel>().backButton->usable);
}

TEST_F(RoomsTest, ThePageOpensAtTheRoomInProgress) {
    for (int number = 1; number <= 8; ++number) finish(number);
    for (const Vec2 screen : {Vec2{1000, 1000}, {1366, 1024}, {1366, 768}, {2400, 1080}}) {
        app.device.screen = app.device.safeSize = screen;
        enter("RoomsChooseScene");
        const auto& grid = part<RoomsChooseGrid>().object();
        const Bounds list = grid.parent()->get<Sprite>()->bounds();
        for (const Text* text : {grid.findAll<RoomView>()[8]->title.get(), grid.findAll<RoomView>()[8]->progressFigure.get()}) {
            const Bounds seen = text->bounds();
            EXPECT_GE(seen.centre.y - seen.size.y / 2, list.centre.y - list.size.y / 2) << screen.x;
            EXPECT_LE(seen.centre.y + seen.size.y / 2, list.centre.y + list.size.y / 2) << screen.x;
        }
    }
}

TEST_F(RoomsTest, TheLobbyTellsOfStarsThatCanBeSpent) {
    player().playerStarsManager.AddStars(1);
    enter("TransitionScene");
    EXPECT_TRUE(scene::find("FirstStar"));
    room(1).stars = 1;
    enter("TransitionScene");
    EXPECT_FALSE(scene::find("FirstStar")) << "the player has found the way";

    const int last = static_cast<int>(rooms::names().size());
    for (int number = 1; number < last; ++number) finish(number);
    player().playerStarsManager.AddStars(2);
    enter("TransitionScene");
    ASSERT_TRUE(scene::find("StarsToSpend"));
    EXPECT_EQ(scene::find("StarsToSpend")->find<Text>()->text, "3");

    finish(last);
    enter("TransitionScene");
    EXPECT_FALSE(scene::find("StarsToSpend")) << "nothing is left to buy";
}

TEST_F(RoomsTest, ProfilesFromElsewhereDoNoHarm) {
    player().roomsData.roomsData[3] = {.name = "3", .number = 3, .isOpen = true};
    service<IRoomManager>().saveRoomData(2); // which this profile doesn't have
    enter();
    EXPECT_EQ(part<RoomDataManager>().room().number, 1);

    room().stars = 1;
    room().roomAssets = {{"one", {{"101", false}}}, {"1", {{"999", false}, {"102", false}}}};
    player().playerStarsManager.AddStars(1);
    addItem();
    wait(.5f);
    placeNext();
    EXPECT_TRUE(room().roomAssets[1].assets[0].status);
    EXPECT_EQ(slots(), 1);
    placeNext();
    EXPECT_EQ(seen("102"), 1);
    EXPECT_TRUE(part<BottomLeftPartPanel>().addItemsButton->usable);

    room().stars = 5; // the next box has no group
    room().roomAssets.resize(8);
    wait(3);
    addItem();
    wait(1);
    press(*part<RoomBox>().object().find<Button>());
    wait(4);
    EXPECT_FALSE(isShown<SetItemsPopup>());
    EXPECT_TRUE(part<BottomLeftPartPanel>().addItemsButton->usable);
}

TEST_F(RoomsTest, RoomsOfOldProfilesLeadOn) {
    room(1) = {.name = "1", .number = 1, .isOpen = true, .stars = 2};
    room(1).roomAssets = {{"2", {{"101", false}}}, {"2", {{"102", true}}}};
    room(2) = {.name = "2", .number = 2, .isLocked = true};
    enter("RoomsChooseScene");
    const auto posters = part<RoomsChooseGrid>().object().findAll<RoomView>();
    EXPECT_TRUE(posters[0]->finished->isActive()) << "no star opens its first box any more";
    EXPECT_TRUE(posters[1]->roomButton->usable);
    EXPECT_FALSE(posters[1]->lockImage->isActive());

    for (int number = 1; number <= std::ssize(rooms::names()); ++number) finish(number);
    room(99) = {.name = "99", .number = 99, .isLocked = true};
    enter("RoomsChooseScene");
    EXPECT_FALSE(room(99).isOpen) << "there is no such room";

    player().roomsData.roomsData = {{0, {.name = "0", .isOpen = true}}};
    finish(1);
    enter("RoomsChooseScene");
    EXPECT_TRUE(room(2).isOpen) << "nor is there a room 0 to furnish first";
}

TEST_F(RoomsTest, TheWayBackToTheMapSparesTheFirstPicture) {
    enter("MapScene");
    part<RoomSceneManager>().loadLobbyScene();
    wait(.5f);
    EXPECT_EQ(scene::name(), "TransitionScene");
    scene::load("Lobby");
    wait(.5f);
    EXPECT_EQ(scene::name(), "Lobby") << "it is spared once";
}

TEST_F(RoomsTest, WhoeverTakesAnotherGameOverComesToItsLobby) {
    for (const char* scene : {"MapScene", "RoomsChooseScene"}) {
        enter(scene);
        service<IPlayerPersistenceManager>().setInitialData();
        wait(1);
        EXPECT_EQ(scene::name(), "TransitionScene") << "from " << scene;
    }
}

TEST_F(RoomsTest, NobodyWaitsLongForTheFairy) { // at the other end of a room that is wider than the screen, or isn't
    for (const Vec2 screen : {Vec2{1000, 1000}, {1366, 1024}, {2400, 1080}}) {
        app.device.screen = app.device.safeSize = screen;
        enter();
        Object& thing = Object::create("Thing");
        thing.setPosition({-9.5f, 2});
        part<RoomMoveManager>().moveToAssset(thing).complete();
        thing.setPosition({9.5f, 2});
        auto& dust = part<FairyDust>();
        part<RoomDataManager>().start(dust.flyTo(thing.position(), part<RoomMoveManager>().moveToAssset(thing)));
        wait(2);
        EXPECT_TRUE(dust.isActive()) << screen.x;
        wait(1.1f);
        EXPECT_FALSE(dust.isActive()) << screen.x;
    }
}

// Looking around

TEST_F(RoomsTest, ARoomGlidesAndComesBackFromItsEdges) {
    enter();
    const float edge = part<RoomMoveRestrictions>().getRightEdgePoint();
    const Vec2 screen = app.device.screen;
    const auto drag = [&](float by, int frames) { // and lets go while it moves
        const Vec2 from{screen.x / 2, screen.y * .6f};
        pointer::down(0, from);
        for (int i = 1; i <= frames; ++i) {
            app.step(FRAME);
            pointer::move(0, {from.x + by * static_cast<float>(i), from.y});
        }
        app.step(FRAME);
        pointer::up(0, {from.x + by * static_cast<float>(frames), from.y});
        app.step(FRAME);
    };
    const float before = cameraX();
    drag(-20, 3);
    const float atRelease = cameraX();
    EXPECT_GT(atRelease, before);
    wait(.3f);
    const float gliding = cameraX();
    EXPECT_GT(gliding, atRelease + .5f);
    tap(app, {cameraX(), 1}); // stops it
    const float stopped = cameraX();
    wait(1);
    EXPECT_EQ(cameraX(), stopped);

    drag(-100, 12);
    EXPECT_GT(cameraX(), edge + .5f);
    EXPECT_LE(cameraX(), edge + 1.5f);
    wait(3);
    EXPECT_FLOAT_EQ(cameraX(), edge);
}

TEST_F(RoomsTest, EveryScreenSeesAllOfTheRoom) { // from end to end, and from its ceiling to where the bar begins
    enter();
    const auto& limits = part<RoomMoveRestrictions>();
    for (const Vec2 screen : {Vec2{1000, 1000}, {1366, 1024}, {1366, 768}, {2400, 1080}, {2340, 1080}}) {
        const float barToSwipe = screen.x == 2340 ? 63 : 0;
        app.device.screen = screen;
        app.device.safeFrom = {0, barToSwipe}, app.device.safeSize = screen - Vec2{0, barToSwipe};
        app.device.resized();
        const Camera& camera = *Camera::main();
        const float right = std::max(0.f, 10.5f - camera.size * screen.x / screen.y);
        EXPECT_FLOAT_EQ(limits.getRightEdgePoint(), right) << screen.x;
        EXPECT_FLOAT_EQ(limits.getLeftEdgePoint(), -right) << screen.x;
        EXPECT_FLOAT_EQ(camera.toWorld(screen).y, 5) << screen.x;
        const Bounds bar = scene::find("Wood")->get<Sprite>()->bounds();
        EXPECT_NEAR(bar.centre.y + bar.size.y / 2, -5, .001) << screen.x;
    }
}

TEST_F(RoomsTest, TheFairysDustEndsAtTheThing) {
    app.device.screen = app.device.safeSize = {2400, 1080};
    enter();
    auto& dust = part<FairyDust>();
    Vec3 last;
    dust.object().setActive(true);
    dust.start(dust.flyTo({3, 2}, {}));
    for (int frame = 0; frame < 300 && dust.isActive(); ++frame, wait(FRAME)) last = dust.object().position();
    EXPECT_FALSE(dust.isActive());
    EXPECT_NEAR(last.x, 3, .1);
    EXPECT_NEAR(last.y, 2, .1);
}

TEST_F(RoomsTest, APetSpeaksTowardsTheMiddle) {
    enter();
    auto& pet = part<PetController>();
    for (const auto& [x, left, right] : {std::tuple(2.5f, true, false), {0.f, false, true}}) {
        pet.object().setPosition({x, 0});
        pet.showDilog("Purr");
        wait(.5f);
        EXPECT_EQ(pet.textLeft->isActive(), left) << x;
        EXPECT_EQ(pet.textRight->isActive(), right) << x;
        pet.hideDilog();
        wait(.5f);
        EXPECT_FALSE(pet.textLeft->isActive() || pet.textRight->isActive());
    }
}

TEST_F(RoomsTest, EpisodesKeepTheirForm) {
    const auto told = readEpisodes<RoomHistory>(
        R"(<RoomHistory><Background>night</Background><SceneItems><Item name="lamp" assetPath="a/lamp"><position><x>1.5</x><y>-2</y>
           </position><order>3</order></Item></SceneItems><HistoryEpisodes><Episode index="1" name="Snow"><HistoryItems>
           <SceneAction index="4" action="MOVE"><movePoint><x>0.25</x></movePoint></SceneAction></HistoryItems></Episode>
           </HistoryEpisodes></RoomHistory>)");
    ASSERT_TRUE(told);
    for (const RoomHistory& room : {*told, readEpisodes<RoomHistory>(writeEpisodes(*told)).value()}) {
        EXPECT_EQ(room.Background, "night");
        EXPECT_EQ(room.SceneItems.at(0).itemPrefabPath, "a/lamp");
        EXPECT_EQ(room.SceneItems.at(0).position, (Vec2{1.5f, -2}));
        EXPECT_EQ(room.HistoryEpisodes.at(0).name, "Snow");
        EXPECT_EQ(room.HistoryEpisodes.at(0).HistoryItems.at(0).action, PetActionEnum::MOVE);
        EXPECT_EQ(room.HistoryEpisodes.at(0).HistoryItems.at(0).movePoint.x, .25f);
    }
    EXPECT_FALSE(readEpisodes<HistoryEntity>("<Rooms"));
}

TEST_F(RoomsTest, EveryStarHasAUse) { // each level brings one, each box takes one
    std::size_t boxes = 0;
    for (int number = 1; number <= std::ssize(rooms::names()); ++number) boxes += rooms::boxesOf(number).size();
    EXPECT_EQ(boxes, service<ILevelPersistenceMetadata>().getMaxLevel().id)
        << "boxes of resources/Data/Rooms, and levels; a new one of either needs one of the other";
}

TEST_F(RoomsTest, EveryRoomLeavesSpaceForTheSceneBefore) {
    constexpr std::size_t MOST_BYTES = PageShelf::MOST_BYTES - 20'000'000;
    std::vector<std::string> common = templates::pagesOfScene("MapScene");
    std::erase(common, "board");            // comes where there is space left
    common.emplace_back("rooms/posters/1"); // all are of one size
    for (std::size_t room = 1; room <= rooms::names().size(); ++room) {
        std::vector<std::string> names = common;
        names.push_back("room_" + std::to_string(room));
        EXPECT_FALSE(pages::named("rooms/posters/" + std::to_string(room)).empty()) << room << " has no poster";
        std::size_t bytes = 0;
        for (const std::string& name : names)
            for (const int page : pages::named(name)) bytes += pages::bytes(page);
        EXPECT_LE(bytes, MOST_BYTES) << room;
    }
}
