// Every screen and every popup on every shape of screen: what can be pressed or read is inside the safe area, whole, uncovered,
// and as large as a finger. To look at them: PICTURES=some/folder build/shapes_drawing_test
#include "app/registration.h"
#include "board/i_level_controller.h"
#include "board/model/level_model.h"
#include "board/view/toucher.h"
#include "core/build_settings.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/session.h"
#include "engine/binary.h"
#include "engine/headless.h"
#include "engine/pointer.h"
#include "engine/resources.h"
#include "engine/stage.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "engine/widgets.h"
#include "parts.h"
#include "played_server.h"
#include "shown_pictures.h"
#include "ui/binding/data_bind_context.h"
#include "ui/popups/account_popups.h"
#include "ui/popups/base_popup.h"
#include "ui/popups/popup_managers.h"
#include "ui/popups/show_rewards_popup.h"
#include "ui/popups/small_popups.h"
#include "ui/rooms/room_popups.h"
#include "ui/tutorials/tutorial_manager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace {

constexpr float FRAME = 1 / 30.f;
constexpr std::int64_t TICKS_OF_2023 = 621'355'968'000'000'000 + 1'700'000'000 * 10'000'000ll;
constexpr float LEAST = 3;                                     // canvas units that stand out unseen
constexpr std::string_view FOR_DEVELOPERS = "Developers/Show"; // players don't have it

struct Shape {
    Vec2 size, safeFrom, safeSize;
};
const std::vector<Shape> SHAPES{{{1000, 1000}, {}, {1000, 1000}},        {{1200, 1000}, {}, {1200, 1000}},
                                {{1366, 1024}, {}, {1366, 1024}},        {{1500, 1000}, {}, {1500, 1000}},
                                {{1366, 768}, {}, {1366, 768}},          {{2160, 1080}, {}, {2160, 1080}},
                                {{2340, 1080}, {132, 63}, {2076, 1017}}, // cut-outs on either side, and a bar to swipe
                                {{2520, 1080}, {}, {2520, 1080}}};

std::string pathOf(const Object& object) {
    return object.parent() ? concat(pathOf(*object.parent()), '/', object.name()) : object.name();
}
bool isBelow(const Object* object, const Object& above) {
    while (object && object != &above) object = object->parent();
    return object != nullptr;
}
bool isOpenTab(const Object& button) { // something else stands in its place
    if (!button.parent()) return false;
    return std::ranges::any_of(button.parent()->children(),
                               [](const Object* one) { return one->name() == "Selected" && one->isActiveItself(); });
}
const ScrollView* listOf(const Object* object) {
    for (; object; object = object->parent())
        if (const auto* list = object->get<ScrollView>()) return list;
    return nullptr;
}

Area seenAt(const Graphic& one) { // canvas units from the middle of the screen
    const Bounds seen = one.bounds();
    const Vec3 eye = Camera::main()->object().position();
    const Vec2 size = seen.size * (1 / Canvas::unit());
    return {Vec2{seen.centre.x - eye.x, seen.centre.y - eye.y} * (1 / Canvas::unit()) - size * .5f, size};
}

class Game { // that goes through all its screens and popups
public:
    using Visit = std::function<void(const std::string& name, const Object* popup)>;
    Game(const Shape& shape, Visit visit) : app({.screen = shape.size}), visit(std::move(visit)) {
        setShape(shape);
        app.device.id = "d1";
        app.setCalendar(TICKS_OF_2023);
        registerGame();
        GameSession::createInstance();
        wait(.5f);
        player().name = "Ann";
        player().currentLevel = 30;
    }
    ~Game() { GameSession::destroyInstance(); }
    void setShape(const Shape& shape) {
        app.device.screen = shape.size, app.device.safeFrom = shape.safeFrom, app.device.safeSize = shape.safeSize;
        app.device.resized();
    }
    void wait(float seconds) { app.run(seconds, FRAME); }

    void lobby() {
        for (const char* offer : {"starterPack", "weeklyOffer"})
            server.put(concat(R"({"offer":")", offer, R"(","available":true,"expirationTime":36000})"));
        enter("TransitionScene");
        look("home");

        foundGroup("d2", "Blue Birds");
        foundGroup("d3", "Birds of the lane");
        press("gotoGroups");
        closePopups();
        look("groups");
        type("searchGroup.groupNameToFind", "Birds");
        press("searchGroup.searchGroupCommand");
        look("groups-found");
        pressInRow("searchGroup.foundGroups", 0, "groupDetailsPopupCommand");
        wait(1);
        closePopups();
        press("groupsNavigationContext.gotoCreateGroupScreen");
        look("groups-new");

        foundGroup("d1", "Lantern keepers");
        for (const char* device : {"d4", "d5", "d6", "d7"}) {
            neighbour("joinGroup", concat(R"({"deviceId":")", device, R"(","groupId":3})"));
            neighbour("askForLives", concat(R"({"deviceId":")", device, R"(","groupId":3})"));
        }
        press("groupsNavigationContext.getUserGroupCommand");
        look("groups-own");
        press("groupsNavigationContext.exitGroupCommand");
        closePopups();

        server.answer({.command = "getUserInbox", .times = 1, .body = R"({"status_code":0,"data":{"messages":[
            {"type":1,"id":"m1","status":1,"timestamp":12,"sourceTimestamp":5,"content":{"text":"New rooms are open!","from":"Lane"}},
            {"type":3,"id":"g1","status":1,"timestamp":7,"sourceTimestamp":7,"content":{"from":"d2","name":"Bob","groupId":7}}]}})"});
        press("gotoInbox");
        wait(31);
        look("inbox");
        pressInRow("inbox.messages", 1, "onItemClick");
        press("gotoShop");
        closePopups();
        look("shop");
        press("gotoHome");
        popups();
    }
    void rooms() {
        enter("RoomsChooseScene");
        look("rooms");
        enter("MapScene");
        look("room");
        popups();
    }
    void level() {
        TutorialManager::enableTutorial = false;
        enter("GameScene");
        wait(4);
        look("level");
        popups();
    }

private:
    static PlayerData& player() { return *service<IPlayerPersistenceManager>().player(); }
    void look(std::string_view name, const Object* popup = nullptr) { visit(concat(scene::name(), '-', name), popup); }
    void enter(std::string scene) {
        scene::load(std::move(scene));
        wait(3);
    }
    void press(std::string_view key) {
        service<IModel>().getRootContext().runCommmand(key);
        wait(1);
    }
    static void type(std::string_view path, std::string text) {
        service<IModel>().getRootContext().getContext<DataContext>(path)->set(lastKey(path), std::move(text));
    }
    static void pressInRow(std::string_view list, int row, std::string_view key) {
        service<IModel>().getRootContext().getContext<ObservableList>(list)->at(row)->getCommandByName(key)->execute({});
    }
    void neighbour(const std::string& command, const std::string& data) { // does that with a game of his own
        const std::int64_t now = engine().clock.unixTime();
        server.receive(
            {"POST", "http://127.0.0.1:8080/" + command,
             concat(R"({"data":)", data, R"(,"s":")", hex(md5(std::to_string(now) + Env::SIGN_SALT)), R"(","t":)", now, '}')},
            [](const HttpReply&) {});
    }
    void foundGroup(std::string_view device, std::string_view name) {
        neighbour("createGroup", concat(R"({"deviceId":")", device, R"(","groupName":")", name,
                                        R"(","description":"We play in the evening","icon":2,"isOpen":true,"minLevel":1})"));
    }

    static std::vector<BasePopup*> allPopups() {
        std::vector<BasePopup*> all;
        for (const Object* top : scene::tops()) std::ranges::copy(top->findAll<BasePopup>(), std::back_inserter(all));
        return all;
    }
    void closePopups() {
        for (BasePopup* popup : allPopups()) popup->object().setActive(false);
        wait(.1f);
    }
    static void prepare(BasePopup& popup) { // as those do who open it
        if (auto* level = serviceIfAny<ILevelController>()) popup.initialize(level->levelModel());
        if (auto* message = dynamic_cast<ErrorPopup*>(&popup))
            message->setText("The shop can't be reached now. Please try again.");
        if (auto* choice = dynamic_cast<AccountConflictPopup*>(&popup)) choice->setupAccounConflictPopup(player(), player(), {});
        if (auto* box = dynamic_cast<BoxUnpackedPopup*>(&popup)) box->setText("Living room", "Everything is in its place!");
        const Picture* thing = resources::picture("View/Textures/UI/gift_closed");
        if (auto* things = dynamic_cast<SetItemsPopup*>(&popup)) things->setItems({thing, thing, thing});
    }
    void popups() {
        closePopups();
        for (BasePopup* popup : allPopups()) {
            prepare(*popup);
            popup->object().setActive(true);
            if (auto* gift = dynamic_cast<ShowRewardsPopup*>(popup)) gift->show(RewardItem{.name = {}, .freeCoins = 500});
            wait(1.5f);
            const std::string name = componentClass(typeid(*popup))->name;
            look(name + (popup->object().name() == "Popup" ? "" : popup->object().name()), &popup->object());
            popup->object().setActive(false);
            wait(.1f);
        }
    }

    HeadlessApp app;
    PlayedServer server{app.http};
    const Visit visit;
};

class Shapes : public testing::TestWithParam<Shape> {
protected:
    void look(const std::string& name, const Object* within) {
        const auto [width, height] = GetParam().size;
        pictures.draw(concat(name, '-', static_cast<int>(width), 'x', static_cast<int>(height)));
        stage.look();
        for (const Object* top : scene::tops())
            for (const Graphic* one : top->findAll<Graphic>())
                if (one->isActive() && (!within || isBelow(&one->object(), *within))) look(name, *one);
        if (within) return;
        for (const Object* top : scene::tops())
            for (const Toucher* cell : top->findAll<Toucher>())
                if (cell->isActive()) takesTouches(name, cell->object());
    }

private:
    void look(std::string_view where, const Graphic& one) {
        const Object& object = one.object();
        if (const auto* text = dynamic_cast<const Text*>(&one)) return look(where, *text);
        const bool isPressed = one.catchesTouches && object.get<Pressable>() && !isOpenTab(object);
        if (!(isPressed || object.name() == "Ribbon") || pathOf(object) == FOR_DEVELOPERS) return;
        const auto [from, size] = seenAt(one);
        if (size.x >= Canvas::size().x) return; // a shade
        staysInside(where, object, {from, size});
        const ScrollView* list = listOf(&object);
        if (!isPressed || (list && !isAllSeen(*list, {from, size}))) return;
        isFree(where, object, {from, size});
        takesFinger(where, object, from + size * .5f);
    }

    static bool isAllSeen(const ScrollView& list, Area area) {
        const auto [from, size] = seenAt(*list.get<Sprite>());
        return area.from.x >= from.x && area.from.y >= from.y && area.from.x + area.size.x <= from.x + size.x &&
               area.from.y + area.size.y <= from.y + size.y;
    }

    void look(std::string_view where, const Text& text) {
        if (text.text.empty()) return;
        EXPECT_TRUE(text.isWhole()) << where << ": " << pathOf(text.object()) << " is cut: " << text.text;
        const auto [from, room] = seenAt(text);
        const Vec2 size = text.measured() * (room.x / text.area().size.x);
        const float left = text.side == Text::Side::LEFT ? 0 : text.side == Text::Side::CENTRE ? .5f : 1;
        staysInside(where, text.object(), {from + (room - size) * Vec2{left, .5f}, size});
    }
    void staysInside(std::string_view where, const Object& object, Area area) const {
        const Area safe = Canvas::safe();
        const Vec2 low = safe.from - area.from, high = area.from + area.size - safe.from - safe.size;
        const ScrollView* list = listOf(&object); // moves them in
        const float out = std::max(list && list->across ? 0 : std::max(low.x, high.x), list ? 0 : std::max(low.y, high.y));
        EXPECT_LE(out, LEAST) << where << ": " << pathOf(object) << " leaves the safe area";
    }

    void isFree(std::string_view where, const Object& pressed, Area area) const { // but for its own badge or sign
        std::map<const Object*, int> covers;
        for (const float x : {.05f, .25f, .5f, .75f, .95f})
            for (const float y : {.1f, .5f, .9f})
                if (const Object* top = foremost(area.from + area.size * Vec2{x, y});
                    !isBelow(top, pressed) && !isBelow(&pressed, *top))
                    ++covers[top];
        for (const auto& [other, places] : covers)
            EXPECT_LT(places, isBelow(other, *pressed.parent()) ? 4 : 1)
                << where << ": " << pathOf(*other) << " covers " << pathOf(pressed);
    }
    const Object* foremost(Vec2 at) const { // of the pictures there
        const Vec3 eye = Camera::main()->object().position();
        const Vec2 world = Vec2{eye.x, eye.y} + at * Canvas::unit();
        const auto order = stage.backToFront();
        for (auto place = order.rbegin(); place != order.rend(); ++place) {
            const Staged& one = stage.all()[*place];
            if (one.alpha * one.graphic->colour.a < .1f || dynamic_cast<const Text*>(one.graphic)) continue;
            if (stage.isInside(one.clip, world) && one.graphic->area().has(one.toWorld.inverse()(world)))
                return &one.graphic->object();
        }
        return nullptr;
    }

    // 7 mm on a phone of 6 inches, unless the screen ends there.
    void takesFinger(std::string_view where, const Object& object, Vec2 middle) const {
        constexpr float RADIUS = 67;
        constexpr int STEPS = 16;
        for (int step = 0; step < STEPS; ++step) {
            const float turn = 2 * std::numbers::pi_v<float> * step / STEPS;
            Vec2 at = middle + Vec2{std::cos(turn), std::sin(turn)} * RADIUS;
            const Vec2 end = Canvas::size() * .5f - Vec2{1, 1};
            at = {std::clamp(at.x, -end.x, end.x), std::clamp(at.y, -end.y, end.y)};
            const Object* pressed = pointer::pressedAt((at + Canvas::size() * .5f) * Canvas::scale());
            if (pressed == &object) continue;
            ADD_FAILURE() << where << ": " << pathOf(object) << " is smaller than a finger, beside "
                          << (pressed ? pathOf(*pressed) : "nothing");
            return;
        }
    }

    // No button beside the board takes them.
    static void takesTouches(std::string_view where, const Object& cell) {
        const Vec2 size = cell.get<Collider>()->size;
        for (const Vec2 corner : {Vec2{-.45f, -.45f}, {-.45f, .45f}, {.45f, -.45f}, {.45f, .45f}}) {
            const Vec2 at = cell.toWorld()(corner * size);
            EXPECT_EQ(pointer::pressedAt(Camera::main()->toScreen({at.x, at.y})), &cell) << where << ": " << pathOf(cell);
        }
    }

    Stage stage;
    ShownPictures pictures;

protected:
    void look(void (Game::*walk)()) {
        Game game{GetParam(), [this](const std::string& name, const Object* popup) { look(name, popup); }};
        (game.*walk)();
        pictures.close();
    }
};

TEST_P(Shapes, Lobby) { look(&Game::lobby); }
TEST_P(Shapes, Rooms) { look(&Game::rooms); }
TEST_P(Shapes, Level) { look(&Game::level); }

// A window is pulled, a phone is unfolded
using Places = std::map<std::string, Area>;

Places places(const Object* within) {
    Places all;
    for (const Object* top : scene::tops())
        for (const Graphic* one : top->findAll<Graphic>())
            if (one->isActive() && one->object().get<Rect>() && (!within || isBelow(&one->object(), *within)))
                all[pathOf(one->object())] = seenAt(*one);
    return all;
}

using Walk = void (Game::*)();

std::map<std::string, Places> placesOn(const Shape& opened, const Shape& shown, Walk walk) {
    std::map<std::string, Places> all;
    Game* played = nullptr;
    Game game(opened, [&](const std::string& name, const Object* popup) {
        played->setShape(shown);
        played->wait(.5f);
        all[name] = places(popup);
        played->setShape(opened);
        played->wait(.1f);
    });
    played = &game;
    (game.*walk)();
    return all;
}

TEST_P(Shapes, AreTakenOnByWhatIsOpen) {
    for (const Walk walk : {&Game::lobby, &Game::rooms, &Game::level}) {
        const auto expected = placesOn(GetParam(), GetParam(), walk), found = placesOn(SHAPES[2], GetParam(), walk);
        for (const auto& [screen, places] : expected)
            for (const auto& [thing, place] : places) {
                const auto now = found.at(screen).find(thing);
                if (now == found.at(screen).end()) {
                    ADD_FAILURE() << screen << ": " << thing << " is missing";
                    continue;
                }
                const Vec2 off = now->second.from - place.from, larger = now->second.size - place.size;
                EXPECT_LT(std::hypot(off.x, off.y) + std::hypot(larger.x, larger.y), LEAST) << screen << ": " << thing;
            }
    }
}

TEST(OtherShapes, HaveBlackEdges) {
    Device device;
    const auto expect = [&](Vec2 display, Vec2 edge, Vec2 screen, Vec2 safeFrom, Vec2 safeSize) {
        device.fill(display);
        SCOPED_TRACE(display.x);
        EXPECT_EQ(device.edge, edge);
        EXPECT_EQ(device.screen, screen);
        EXPECT_EQ(device.safeFrom, safeFrom);
        EXPECT_EQ(device.safeSize, safeSize);
    };
    expect({2700, 900}, {300, 0}, {2100, 900}, {}, {2100, 900});
    expect({800, 1001}, {0, 100}, {800, 800}, {}, {800, 800});
    expect({1366, 1024}, {}, {1366, 1024}, {}, {1366, 1024});
    device.safeFrom = {50, 0}, device.safeSize = {1266, 1000}; // cut-outs on either side, and one above
    expect({2500, 1000}, {83, 0}, {2333, 1000}, {}, {2333, 976});
    device.safeFrom = {40, 0}, device.safeSize = {2253, 1000};
    expect({2400, 1000}, {33, 0}, {2333, 1000}, {90, 0}, {2153, 1000});
}

INSTANTIATE_TEST_SUITE_P(All, Shapes, testing::ValuesIn(SHAPES), [](const auto& shape) {
    return concat(static_cast<int>(shape.param.size.x), 'x', static_cast<int>(shape.param.size.y));
});
}
