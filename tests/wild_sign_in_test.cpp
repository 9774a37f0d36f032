// Days with the game as bad connections, kills, a second device and new installations make them: whatever happens in which
// order, no progress is lost unless the player gives it up.
#include "app/registration.h"
#include "core/app_services.h"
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

#include <random>

namespace {

constexpr float FRAME = .1f;
constexpr std::int64_t TICKS_OF_2023 = 621'355'968'000'000'000 + 1'700'000'000 * 10'000'000ll;

void winLevel(PlayerData& player) {
    player.levelRewardsHistory[player.currentLevel] = true; // its gift would wait for a tap
    ++player.currentLevel;
}

int levelOf(const server::Account& account) {
    PlayerData player;
    readJson(account.profile.text, player);
    return player.currentLevel;
}

// Between the game and its server: requests and replies take their time, overtake each other, are lost or spoilt. What the game has
// given up may still arrive.
class BadConnection {
public:
    BadConnection(PlayedServer& server, ScriptedHttp& http, std::mt19937& random) : random(random) {
        http.server = [this, &server](const HttpRequest& request, GameServer::Respond respond) {
            // What the player insists on overwrites whatever came between, so it arrives soon or never.
            const bool isForced = request.body.find(R"("forceUpdate":true)") != std::string::npos;
            after(delay(isForced ? 1 : 15), [this, &server, request, respond] {
                server.receive(request, [this, respond](HttpReply reply) {
                    if (dice(3) < trouble) spoil(reply.body);
                    after(delay(15), [respond, reply = std::move(reply)] { respond(reply); });
                });
            });
        };
    }
    void pass(double seconds) {
        for (now += seconds; !onTheirWay.empty() && onTheirWay.begin()->first <= now;) {
            const auto first = onTheirWay.extract(onTheirWay.begin());
            first.mapped()();
        }
    }
    float trouble = 0; // the share of what is late or lost

private:
    double dice(double end) { return std::uniform_real_distribution<double>(0, end)(random); }
    void spoil(std::string& body) {
        const std::array<std::string, 6> ways{"",
                                              "<html>Log in</html>",
                                              "null",
                                              R"({"status_code":0,"data":{}})",
                                              R"({"status_code":0,"data":{"userData":{}}})",
                                              body.substr(0, static_cast<std::size_t>(dice(static_cast<double>(body.size()))))};
        body = ways.at(static_cast<std::size_t>(dice(6)));
    }
    double delay(double longest) {
        if (dice(1) > trouble) return dice(.3);
        return dice(4) < 1 ? 1e9 : dice(longest);
    }
    void after(double seconds, std::function<void()> arrives) { onTheirWay.emplace(now + seconds, std::move(arrives)); }

    std::mt19937& random;
    std::multimap<double, std::function<void()>> onTheirWay; // by time of arrival
    double now = 0;
};

class WildDays {
public:
    explicit WildDays(unsigned seed) : hasOtherDevice(seed % 2), losesData(seed / 2 % 2), random(seed) {}
    void play() {
        for (int run = 0; run < 8 && !testing::Test::HasFailure(); ++run) {
            start(dice(3) > 0, losesData || dice(2) ? 0 : .5f);
            for (int i = dice(10); i > 0; --i) act(), wait(.4f), lookAtServer();
            end();
        }
        framesToThink = 5;
        start(true, 0);
        wait(200); // a few sign-ins may still fail
        EXPECT_EQ(level(), furthest) << story;
        EXPECT_EQ(account() ? levelOf(*account()) : 0, furthest) << story;
        end();
    }

private:
    int dice(int sides) { return static_cast<int>(random() % static_cast<unsigned>(sides)); }
    void tell(std::string_view what) { story += concat(what, "; "); }
    static PlayerData& player() { return *service<IPlayerPersistenceManager>().player(); }
    static int level() { return player().currentLevel; }
    server::Account* account() { return server->world.accounts.of(machine.device.id); }

    void wait(float seconds) {
        for (int frames = static_cast<int>(seconds / FRAME); frames > 0; --frames) {
            app->step(FRAME);
            connection->pass(FRAME);
            auto* popup = scene::first<AccountConflictPopup>();
            if (popup && popup->isOpen() && !dice(framesToThink)) keepTheFurtherGame(*popup);
        }
    }
    static int levelOn(const AccountConflict::ConflictPanel& side) {
        for (const Text* text : side.object().findAll<Text>())
            if (text->text.starts_with("Level ")) return std::stoi(text->text.substr(6));
        return 0;
    }
    void keepTheFurtherGame(AccountConflictPopup& popup) {
        const auto sides = popup.object().findAll<AccountConflict::ConflictPanel>();
        (*std::ranges::max_element(sides, {}, [](const auto* side) { return levelOn(*side); }))->selectProgress();
        tell("chooses");
        EXPECT_TRUE(hasOtherDevice || losesData) << "there is nothing to choose: " << story;
        popup.onConfirmClicked();
    }

    void start(bool isOnline, float trouble) {
        machine.reachability.isUp = isOnline;
        app = std::make_unique<App>(machine.services());
        app->setCalendar(TICKS_OF_2023 + ++days * 864'000'000'000);
        if (!server) {
            server.emplace(machine.http);
            connection.emplace(*server, machine.http, random);
        }
        connection->trouble = trouble;
        registerGame();
        GameSession::createInstance();
        scene::load("Lobby");
        const auto isInLobby = [] { return scene::name() == "TransitionScene"; };
        for (int seconds = 0; seconds < 100 && !isInLobby(); ++seconds) wait(1);
        EXPECT_TRUE(isInLobby()) << story;
        tell(concat(isOnline ? "starts online" : "starts offline", " at level ", level()));
        furthest = std::max(furthest, level()); // a copy may hold more than the server ever heard of
        if (hasOtherDevice || losesData) return;
        EXPECT_EQ(level(), furthest) << story;
        EXPECT_EQ(player().playerStarsManager.stars(), stars) << story;
    }
    void end() {
        connection->pass(100); // what was on its way arrives
        lookAtServer();
        dice(4) ? endByKill(app, machine) : app.reset();
        const auto files = machine.files.contents;
        if (losesData && dice(2)) {
            tell(copy.empty() ? "installed anew" : "brought back from an old copy");
            machine.files.contents = copy;
            furthest = kept;
        }
        copy = dice(2) ? files : std::map<std::string, std::string>();
    }

    void act() {
        switch (dice(10)) {
        case 0:
        case 1:
        case 2: return win();
        case 3: return playElsewhere();
        case 4: return tell("the next sign-in fails"), server->answer({.command = "getUserData", .times = 1, .http = 500});
        case 5: return tell("the app is left"), app->pause(true), app->pause(false);
        case 6: return tell("time passes"), wait(20);
        case 7:
        case 8: return getStar();
        default:
            machine.reachability.isUp = !machine.reachability.isUp;
            tell(machine.reachability.isUp ? "the connection comes" : "the connection goes");
            return wait(9);
        }
    }
    void lookAtServer() {
        if (!account() || !losesData) return; // otherwise an upload that was given up may come late, until the next start
        const int there = levelOf(*account());
        EXPECT_GE(there, kept) << "what the server had is gone: " << story;
        kept = there;
    }

    void getStar() { // nobody is asked about stars, so that they show whether the newer game goes on
        player().playerStarsManager.AddStars(1), ++stars;
        tell("gets a star");
        GameSession::Instance()->uploadUserData();
    }
    void win() { // and back to the lobby
        winLevel(player());
        furthest = std::max(furthest, level());
        tell(concat("wins level ", level() - 1));
        GameSession::Instance()->uploadUserData();
        service<ISceneDataManager>().LoadScene(Scenes::TransitionScene);
    }
    void playElsewhere() { // on a device that shares the account
        if (!account() || !hasOtherDevice) return;
        PlayerData there;
        readJson(account()->profile.text, there);
        winLevel(there);
        there.uploadDataTime = std::max(there.uploadDataTime + 1, static_cast<int>(engine().clock.unixTime()));
        furthest = std::max(furthest, there.currentLevel);
        account()->store({writeJson(there)}, "another device", engine().clock.unixTime());
        tell(concat("wins level ", there.currentLevel - 1, " on another device"));
    }

    const bool hasOtherDevice, losesData; // with neither nobody is ever asked
    ScriptedServices machine;
    std::unique_ptr<App> app;
    std::optional<PlayedServer> server;
    std::mt19937 random;
    std::optional<BadConnection> connection;
    std::map<std::string, std::string> copy; // of the files
    std::string story;
    int days = 0;
    int framesToThink = 100;
    int furthest = 1; // level
    int kept = 1;     // level on the server
    int stars = 0;    // got here
};

}

TEST(WildSignIn, LosesNothingUnasked) {
    for (unsigned seed = 1; seed <= 20 && !HasFailure(); ++seed) WildDays(seed).play();
}
