// Days with the game as bad connections, kills, a second device and new installations make them: whatever happens in which
// order, no progress is lost unless the player gives it up.
#include "app/registration.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/app.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "entered_level.h"
#include "played_server.h"
#include "ui/popups/account_popups.h"
#include "ui/popups/popup_managers.h"

#include <random>

namespace {

constexpr float FRAME = .1f;
constexpr std::int64_t TICKS_OF_2023 = 621'355'968'000'000'000 + 1'700'000'000 * 10'000'000ll;

class WildDays {
public:
    explicit WildDays(unsigned seed) : random(seed) {}
    void play() {
        for (int run = 0; run < 8 && !testing::Test::HasFailure(); ++run) {
            start(dice(3) > 0);
            for (int i = dice(10); i > 0; --i) act(), wait(.4f), lookAtServer();
            reached = level();
            dice(4) ? endByKill(app, machine) : app.reset();
            if (dice(4)) continue;
            tell("installed anew");
            machine.files.contents.clear(), machine.preferences.numbers.clear();
            reached = 0;
        }
    }

private:
    int dice(int sides) { return static_cast<int>(random() % static_cast<unsigned>(sides)); }
    void tell(std::string_view what) { story += concat(what, "; "); }
    void wait(float seconds) const { app->run(seconds, FRAME); }
    static PlayerData& player() { return *service<IPlayerPersistenceManager>().player(); }
    static int level() { return player().currentLevel; }
    server::Account* account() { return server->world.accounts.of(machine.device.id); }

    void start(bool isOnline) {
        machine.reachability.isUp = isOnline;
        app = std::make_unique<App>(machine.services());
        app->setCalendar(TICKS_OF_2023 + ++days * 864'000'000'000);
        if (!server) server.emplace(machine.http);
        registerGame();
        GameSession::createInstance();
        Object& popups = Object::create("Popups");
        popups.add<Rect>(), popups.add<BasePopupManager>();
        instantiate("Prefabs/UI/Popups/AccountConflictPopup", &popups);
        for (int second = 0; second < 8; ++second) wait(1), server->release(); // so long is a silent server waited for
        if (auto* popup = scene::first<AccountConflictPopup>(); popup && popup->isOpen())
            keepTheFurtherGame(*popup);
        else
            EXPECT_GE(level(), reached) << story;
        tell(concat(isOnline ? "starts online" : "starts offline", " at level ", level()));
        EXPECT_TRUE(GameSession::Instance()->isAuthProcessComplete()) << story;
    }
    void keepTheFurtherGame(AccountConflictPopup& popup) {
        PlayerData there;
        readJson(account()->profile.text, there);
        const bool isServers = there.currentLevel >= level();
        for (auto* side : popup.object().findAll<AccountConflict::ConflictPanel>())
            if (side->object().name() == (isServers ? "Remote" : "Local")) side->selectProgress();
        popup.onConfirmClicked();
        for (int second = 0; second < 3; ++second) wait(1), server->release();
        tell("chose");
    }

    void act() {
        switch (dice(9)) {
        case 0:
        case 1:
        case 2: return win();
        case 3: return playElsewhere();
        case 4: return tell("a reply is lost"), server->answer({.command = "uploadUserData", .times = 1, .close = true});
        case 5: return tell("a reply is late"), server->answer({.command = "uploadUserData", .times = 1, .hold = true});
        case 6: return tell("the next sign-in fails"), server->answer({.command = "getUserData", .times = 1, .http = 500});
        case 7: return tell("the app is left"), app->pause(true), app->pause(false);
        default:
            machine.reachability.isUp = !machine.reachability.isUp;
            tell(machine.reachability.isUp ? "the connection comes" : "the connection goes");
            return wait(9);
        }
    }
    void win() {
        ++player().currentLevel;
        tell(concat("wins level ", level() - 1));
        GameSession::Instance()->uploadUserData();
    }
    void playElsewhere() { // on a device that shares the account
        if (!account()) return;
        PlayerData there;
        readJson(account()->profile.text, there);
        ++there.currentLevel, there.coins.setFreeCoins(there.coins.freeCoins() + 50);
        account()->store({writeJson(there)}, "another device", engine().clock.unixTime());
        tell("wins a level on another device");
    }

    void lookAtServer() {
        if (!account()) return;
        PlayerData there;
        readJson(account()->profile.text, there);
        EXPECT_GE(there.currentLevel, kept) << "what the server had is gone: " << story;
        kept = there.currentLevel;
    }

    ScriptedServices machine;
    std::unique_ptr<App> app;
    std::optional<PlayedServer> server;
    std::mt19937 random;
    std::string story;
    int days = 0, reached = 0, kept = 0; // levels: on this device, on the server
};

}

TEST(WildSignIn, LosesNothingUnasked) {
    for (unsigned seed = 1; seed <= 40 && !HasFailure(); ++seed) WildDays(seed).play();
}
