// Fingers that tap, hold and drag, mostly on buttons, while the app is left and the connection comes and goes: whatever they
// do, a player can go on.
#include "app/registration.h"
#include "board/engine/gamefield_locker.h"
#include "board/i_level_controller.h"
#include "board/model/level_model.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/widgets.h"
#include "finger.h"
#include "played_server.h"
#include "ui/debug/entry_buttons.h"
#include "ui/lobby/map_panels.h"
#include "ui/popups/small_popups.h"

#include <random>

namespace {

constexpr float FRAME = 1 / 30.f;
constexpr std::int64_t TICKS_OF_2023 = 621'355'968'000'000'000 + 1'700'000'000 * 10'000'000ll, TICKS_IN_SECOND = 10'000'000;

class WildTouches : public testing::TestWithParam<int> {
protected:
    WildTouches() {
        app.setCalendar(TICKS_OF_2023);
        server.emplace(machine.http);
        registerGame();
        DeveloperAccess::isOpen = false;
        GameSession::createInstance();
        scene::load("Lobby");
        app.run(3, FRAME);
        PlayerData& player = *service<IPlayerPersistenceManager>().player();
        player.currentLevel = std::array{1, 5, 8, 13, 25, 60, 120, 360}[any(8)];
        player.coins.setFreeCoins(any(2) * 20'000);
        player.playerStarsManager.AddStars(any(2) * 12);
    }

    int any(int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); }
    template <class T> static std::vector<T*> shown() {
        std::vector<T*> all;
        for (const Object* top : scene::tops())
            for (T* one : top->findAll<T>())
                if (one->isActive()) all.push_back(one);
        return all;
    }
    Vec2 anyPlace() {
        const std::vector<Pressable*> buttons = shown<Pressable>();
        if (buttons.empty() || any(4) == 0) return {static_cast<float>(any(2048)), static_cast<float>(any(1536))};
        return Camera::main()->toScreen(buttons[any(static_cast<int>(buttons.size()))]->object().position());
    }
    void touch() {
        const int finger = any(2);
        const Vec2 place = anyPlace(), end = any(4) ? place : anyPlace();
        pointer::down(finger, place);
        app.run(FRAME * static_cast<float>(1 + any(12)), FRAME);
        if (end != place) pointer::move(finger, end);
        if (any(8)) pointer::up(finger, end); // else it rests there
        app.run(FRAME * static_cast<float>(any(40)), FRAME);
    }
    void leave() {
        app.pause(true);
        app.setCalendar(TICKS_OF_2023 + TICKS_IN_SECOND * (secondsAway += any(100)));
        app.pause(false);
    }
    void comeToRest() {
        for (const int finger : {0, 1}) pointer::up(finger, {});
        machine.reachability.isUp = true;
        app.run(20, FRAME);
        constexpr int MOST_POPUPS = 15;
        for (int i = 0; i < MOST_POPUPS && !shown<BasePopup>().empty() && !isTaught(); ++i) {
            shown<BasePopup>().front()->onCloseClicked();
            app.run(3, FRAME);
        }
    }
    static bool isTaught() { // a lesson holds the board, and waits for its touch
        return std::ranges::any_of(shown<BasePopup>(), [](const BasePopup* popup) {
            return popup->object().name().find("Tutorial") != std::string::npos;
        });
    }

    std::mt19937 random{static_cast<unsigned>(GetParam())};
    ScriptedServices machine;
    App app{machine.services(), {static_cast<std::uint64_t>(GetParam()), {2048, 1536}}};
    std::optional<PlayedServer> server;
    std::int64_t secondsAway = 0;
};

}

TEST_P(WildTouches, LeaveAWayOn) {
    for (int touches = 0; touches < 300; ++touches) {
        touch();
        if (any(60) == 0) leave();
        if (any(60) == 0) machine.reachability.isUp = !machine.reachability.isUp;
    }
    comeToRest();
    if (isTaught()) return;
    EXPECT_TRUE(shown<BasePopup>().empty()) << shown<BasePopup>().front()->object().name() << " stays";

    if (scene::name() == "GameScene") {
        auto& level = service<ILevelController>();
        EXPECT_TRUE(level.levelModel().isGameFieldStable());
        for (const Cell* cell : level.levelModel().getAllCells()) EXPECT_FALSE(level.gamefieldLocker().isCellLocked(*cell));
    } else if (const auto* play = scene::first<PlayLevelButton>(); play && scene::name() == "TransitionScene") {
        tap(app, play->object().position());
        app.run(2, FRAME);
        EXPECT_FALSE(shown<BasePopup>().empty()) << "the way to a level";
    }
}

INSTANTIATE_TEST_SUITE_P(, WildTouches, testing::Range(1, 7));
