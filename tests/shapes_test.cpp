// The lobby with its popups, the rooms and a level on every shape of screen: what can be pressed is inside the safe area, and
// nothing covers it.
#include "app/registration.h"
#include "board/i_level_controller.h"
#include "board/model/level_model.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/headless.h"
#include "engine/stage.h"
#include "engine/text.h"
#include "engine/widgets.h"
#include "parts.h"
#include "ui/binding/data_bind_context.h"
#include "ui/popups/base_popup.h"
#include "ui/tutorials/tutorial_manager.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

constexpr float FRAME = 1 / 30.f;
constexpr float LEAST = 3;                                                          // canvas units that stand out unseen
constexpr std::string_view LEFT_ALONE[]{"Developers/Show",                          // players don't have it
                                        "UI/Screen/LeftPanel/Slide/Settings/Gear"}; // it stands beside the bar to swipe

struct Screen {
    Vec2 size, safeFrom, safeSize;
};
const std::vector<Screen> SHAPES{{{1000, 1000}, {}, {1000, 1000}},        {{1200, 1000}, {}, {1200, 1000}},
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
bool isOpenTab(const Object* object, const Object& tab) { // which stands in place of its button
    while (object && object->parent() != tab.parent()) object = object->parent();
    return object && object->name() == "Selected";
}
const ClipArea* listOf(const Object* object) {
    for (; object; object = object->parent())
        if (const auto* list = object->get<ClipArea>()) return list;
    return nullptr;
}

const Text* textNamed(std::string_view name, const Object& above) {
    for (const Text* text : above.findAll<Text>())
        if (text->object().name() == name) return text;
    return nullptr;
}

class Shapes : public testing::TestWithParam<Screen> {
protected:
    Shapes() : app({.screen = GetParam().size}) {
        app.device.safeFrom = GetParam().safeFrom, app.device.safeSize = GetParam().safeSize;
        registerGame();
        GameSession::createInstance();
        wait(.2f);
    }
    ~Shapes() override { GameSession::destroyInstance(); }
    void wait(float seconds) { app.run(seconds, FRAME); }
    void enter(std::string scene) {
        scene::load(std::move(scene));
        wait(3);
    }

    void look(std::string_view where, const Object* within = nullptr) {
        stage.look();
        for (const Object* top : scene::tops())
            for (const Graphic* one : top->findAll<Graphic>())
                if (one->isActive() && (!within || isBelow(&one->object(), *within))) look(where, *one);
    }

    void lookAtPopups() {
        std::vector<BasePopup*> all;
        for (const Object* top : scene::tops()) std::ranges::copy(top->findAll<BasePopup>(), std::back_inserter(all));
        for (BasePopup* popup : all) {
            if (auto* level = serviceIfAny<ILevelController>()) popup->initialize(level->levelModel());
            popup->object().setActive(true);
            wait(1);
            const Text* title = textNamed("Title", popup->object());
            look(title ? title->text : popup->object().name(), &popup->object());
            popup->object().setActive(false);
            wait(.1f);
        }
    }

private:
    void look(std::string_view where, const Graphic& one) {
        const Object& object = one.object();
        const bool isPressed = one.catchesTouches && object.get<Pressable>();
        if (!(isPressed || object.name() == "Ribbon") || std::ranges::count(LEFT_ALONE, pathOf(object))) return;
        const Bounds seen = one.bounds();
        const Vec3 eye = Camera::main()->object().position();
        const Vec2 size = seen.size * (1 / Canvas::unit());
        const Vec2 from = Vec2{seen.centre.x - eye.x, seen.centre.y - eye.y} * (1 / Canvas::unit()) - size * .5f;
        if (size.x >= Canvas::size().x) return; // a shade
        const Area safe = Canvas::safe();
        const Vec2 low = safe.from - from, high = from + size - safe.from - safe.size;
        const bool isListed = listOf(&object);
        const float out = std::max({low.x, high.x, isListed ? 0 : low.y, isListed ? 0 : high.y});
        EXPECT_LE(out, LEAST) << where << ": " << pathOf(object) << " leaves the safe area";
        if (!isPressed || isListed) return;
        for (const Vec2 share : {Vec2{0, 0}, {-.45f, 0}, {.45f, 0}, {-.35f, -.3f}, {.35f, -.3f}, {-.35f, .3f}, {.35f, .3f}}) {
            const Object* other = covers({seen.centre.x + seen.size.x * share.x, seen.centre.y + seen.size.y * share.y}, object);
            if (!other) continue;
            ADD_FAILURE() << where << ": " << pathOf(*other) << " covers " << pathOf(object);
            return;
        }
    }
    const Object* covers(Vec2 world, const Object& pressed) const { // a picture that is drawn above it
        const auto order = stage.backToFront();
        for (auto place = order.rbegin(); place != order.rend(); ++place) {
            const Staged& one = stage.all()[*place];
            if (one.alpha * one.graphic->colour.a < .1f || dynamic_cast<const Text*>(one.graphic)) continue;
            if (!stage.isInside(one.clip, world) || !one.graphic->area().has(one.toWorld.inverse()(world))) continue;
            const Object& top = one.graphic->object();
            return isBelow(&top, pressed) || isOpenTab(&top, pressed) ? nullptr : &top;
        }
        return nullptr;
    }

protected:
    HeadlessApp app;
    Stage stage;
};

}

TEST_P(Shapes, Lobby) {
    service<IPlayerPersistenceManager>().player()->currentLevel = 30;
    enter("TransitionScene");
    look("home");
    for (const char* tab : {"gotoGroups", "gotoInbox", "gotoShop", "gotoHome"}) {
        service<IModel>().getRootContext().runCommmand(tab);
        wait(1);
        for (Object* popup : scene::find("Popups")->children()) popup->setActive(false); // it may ask for the player's name
        look(tab);
    }
    lookAtPopups();
}

TEST_P(Shapes, Rooms) {
    enter("RoomsChooseScene");
    look("rooms");
    enter("MapScene");
    look("room");
}

TEST_P(Shapes, Level) {
    service<IPlayerPersistenceManager>().player()->currentLevel = 30;
    TutorialManager::enableTutorial = false;
    enter("GameScene");
    wait(4);
    look("level");
    lookAtPopups();
}

INSTANTIATE_TEST_SUITE_P(All, Shapes, testing::ValuesIn(SHAPES), [](const auto& shape) {
    return concat(static_cast<int>(shape.param.size.x), 'x', static_cast<int>(shape.param.size.y));
});
