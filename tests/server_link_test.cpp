// The game and its server: every exchange ends, and no progress is lost on the way. What the server says is written here.
#include "app/registration.h"
#include "board/model/level_file.h"
#include "core/app_services.h"
#include "core/economy_config.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/serialised_text.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/app.h"
#include "engine/binary.h"
#include "engine/frame.h"
#include "engine/scripted.h"
#include "engine/templates.h"
#include "net/command_sender.h"
#include "net/progress_uploader.h"
#include "net/server_command.h"
#include "parts.h"
#include "prices.h"
#include "ui/lobby/map_panels.h"
#include "ui/lobby/root_scene.h"
#include "ui/popups/account_popups.h"
#include "ui/popups/popup_managers.h"
#include "ui/popups/start_level_popup.h"

#include <gtest/gtest.h>

namespace {

constexpr float FRAME = 1 / 30.f;
constexpr std::int64_t TICKS_OF_2023 = 621'355'968'000'000'000 + 1'700'000'000 * 10'000'000ll; // Unix time 1700000000

HttpReply json(std::string body) { return {200, {}, std::move(body), "application/json"}; }

struct ServerLink : testing::Test {
    ScriptedServices machine;
    std::unique_ptr<App> app = std::make_unique<App>(machine.services());
    std::map<std::string, std::function<std::optional<HttpReply>(const HttpRequest&)>> replies; // by command

    ServerLink() {
        app->setCalendar(TICKS_OF_2023);
        registerGame();
        reply("getConfigs", R"({"status_code":0,"data":{"configs":[]}})");
        reply("getLevels", R"({"status_code":0,"data":{"rows":[],"count":0,"page":1,"limit":200}})");
        reply("createUser", R"({"status_code":0})");
        replies["uploadUserData"] = [](const HttpRequest& request) { // stores what it is sent
            const JsonDocument body(request.body);
            return json(R"({"status_code":0,"data":{"userData":)" +
                        std::string(body.root().find("data")->find("userData")->source()) + R"(,"timestamp":2000}})");
        };
        machine.http.answer = [this](const HttpRequest& request) -> std::optional<HttpReply> {
            const auto planned = replies.find(commandOf(request));
            return planned == replies.end() ? HttpReply{404, {}, {}, {}} : planned->second(request);
        };
    }
    void reply(const std::string& command, std::string body) {
        replies[command] = [body = std::move(body)](const HttpRequest&) { return json(body); };
    }
    static std::string commandOf(const HttpRequest& request) { return request.address.substr(request.address.rfind('/') + 1); }
    std::vector<std::string> commands() const { // to the game server
        std::vector<std::string> names;
        for (const HttpRequest& request : machine.http.requests)
            if (const std::string name = commandOf(request); name != "json" && name != "uploadEvents") names.push_back(name);
        return names;
    }
};

struct AskCommand {
    static constexpr std::string_view name = "ask";
    struct Data {
        int answer = 0;
        template <class J> void json(J& j) { j("answer", answer); }
    };
    using Response = ServerResponse<Data>;
    std::string deviceId = "d1", appVersion = "1.0";
    template <class J> void json(J& j) { j("deviceId", deviceId), j("appVersion", appVersion); }
};

std::string play(int level, int freeCoins, int paidCoins, int uploadTime = 0) { // a profile
    PlayerData player;
    player.uploadDataTime = uploadTime;
    player.currentLevel = level;
    player.coins.setFreeCoins(freeCoins), player.coins.setPaidCoins(paidCoins);
    return writeJson(player);
}

}

TEST_F(ServerLink, EveryKindOfReplyEndsInOneCall) {
    GameSession::Instance();
    machine.http.requests.clear();
    const std::string good = R"({"status_code":0,"data":{"answer":42}})";
    const struct {
        const char* what;
        HttpReply reply;
        const char* heard;
    } CASES[] = {
        {"JSON", json(good), "42"},
        {"packed", {200, {}, gzip(good), "application/gzip; charset=binary"}, "42"},
        {"a refusal", json(R"({"status_code":13})"), "status 13"},
        {"a refusal with its reason", json(R"({"data":"no such group","status_code":13})"), "status 13"},
        {"no type", {200, {}, good, {}}, "error: no responce header"},
        {"HTTP 500", {500, {}, "oops", "text/plain"}, "error: HTTP status 500"},
        {"closed connection", {0, "connection reset", {}, {}}, "error: connection reset"},
        {"damaged packing",
         {200, {}, gzip(good).substr(0, 15), "application/gzip"},
         "error: unreadable reply: its packed body is damaged"},
        {"a megabyte too much, packed",
         {200, {}, gzip(std::string(1 << 20, ' ') + good), "application/gzip"},
         "error: unreadable"},
        {"a hotel's page", {200, {}, "<html>Log in</html>", "text/html"}, "error: unreadable reply: "},
        {"a text", json("\"ok\""), "error: unreadable reply: "},
        {"another record", json(R"({"status_code":0,"data":{"answer":"many"}})"), "error: unreadable reply: "},
        {"no data", json(R"({"status_code":0})"), "error: the reply has no data"},
    };
    for (const auto& [what, reply, heard] : CASES) {
        std::string outcome;
        replies["ask"] = [reply](const HttpRequest&) { return reply; };
        sendCommand(
            AskCommand{}, *GameSession::Instance(),
            [&](const AskCommand::Response& response) {
                outcome += response.data ? std::to_string(response.data->answer)
                                         : "status " + std::to_string(static_cast<int>(response.status_code));
            },
            [&](const std::string& error) { outcome += "error: " + error; });
        EXPECT_EQ(outcome, "") << what;
        app->run(0.1f, FRAME);
        EXPECT_TRUE(outcome.starts_with(heard)) << what << ": " << outcome;
        EXPECT_EQ(outcome.find("error", 1), std::string::npos) << what;
    }

    std::string outcome;
    service<IConnectionChecker>().hasConnection = false;
    const std::size_t sent = machine.http.requests.size();
    sendCommand(AskCommand{}, *GameSession::Instance(), [](auto&) {}, [&](const std::string& error) { outcome += error; });
    EXPECT_EQ(outcome, "No internet connection") << "before the call returns";
    EXPECT_EQ(machine.http.requests.size(), sent);
}

TEST_F(ServerLink, SignsWhatItSends) {
    GameSession::Instance();
    machine.http.requests.clear();
    sendCommand(AskCommand{}, *GameSession::Instance(), [](auto&) {}, [](auto&) {});
    const HttpRequest& request = machine.http.requests.at(0);
    EXPECT_EQ(request.method, "POST");
    EXPECT_EQ(request.contentType, "application/json");
    EXPECT_EQ(request.address, "http://127.0.0.1:8080/ask");
    EXPECT_EQ(request.body, R"({"data":{"deviceId":"d1","appVersion":"1.0"},"s":")" + ClientServerUtils::signature(1700000000) +
                                R"(","t":1700000000})");
    EXPECT_EQ(ClientServerUtils::MD5("17000000000123456789abcdefghijklmn"), "6b7ff41f5281d33d3a79f14dacd8977f");
}

// The sign-in

namespace {

struct SignIn : ServerLink {
    const std::string PROFILE = play(5, 100, 200), RICHER = play(5, 101, 200);
    std::vector<std::string> infos; // what onAuthComplete said

    void store(const std::string& live, const std::string& synchronized) {
        if (!live.empty()) machine.files.contents["/data/Player.json"] = live;
        if (!synchronized.empty()) machine.files.contents["/data/SynchronizedPlayerData.json"] = synchronized;
    }
    void serverHas(const std::string& profile, const std::string& lastDeviceId, int status = 0) {
        reply("getUserData", R"({"status_code":)" + std::to_string(status) + R"(,"data":{"userData":)" + profile +
                                 R"(,"lastDeviceId":")" + lastDeviceId + R"(","timestamp":1500,"rtba":true}})");
    }
    void start(bool canAsk = true) {
        GameSession::Instance();
        if (canAsk) {
            Object& popups = Object::create("Popups");
            popups.add<Rect>(), popups.add<BasePopupManager>();
            instantiate("Prefabs/UI/Popups/AccountConflictPopup", &popups);
        }
        while (!GameSession::getServiceLocator()->hasService<IClientServerAPI>()) app->step(FRAME);
        service<IClientServerAPI>().onAuthComplete.add([this](const std::string& info) {
            EXPECT_FALSE(service<IClientServerAPI>().isAuthProcessComplete);
            infos.push_back(info);
        });
        app->run(0.5f, FRAME);
    }
    AccountConflictPopup* conflict() const { return scene::first<AccountConflictPopup>(); }
    AccountConflict::ConflictPanel& side(const std::string& name) const {
        for (auto* panel : conflict()->object().findAll<AccountConflict::ConflictPanel>())
            if (panel->object().name() == name) return *panel;
        throw std::runtime_error("there is no side " + name);
    }
    Object& part(const std::string& sideName, const std::string& name) const {
        for (Object* child : side(sideName).object().children())
            if (child->name() == name) return *child;
        throw std::runtime_error("there is no part " + name);
    }
    void choose(bool isRemote) { side(isRemote ? "Remote" : "Local").selectProgress(); }
    std::string uploads() const { // as "force 301 coins, level 5, stamp 1500 of f1"
        std::string all;
        for (const HttpRequest& request : machine.http.requests) {
            if (commandOf(request) != "uploadUserData") continue;
            UploadUserDataCommand command;
            PlayerData player;
            const JsonDocument body(request.body);
            body.root().find("data")->read(command);
            readJson(command.userData.text, player);
            all += concat(command.forceUpdate ? "force " : "", player.coins.getCurrency(), " coins, level ", player.currentLevel,
                          ", stamp ", command.timestamp, command.facebookId.empty() ? "" : " of " + command.facebookId, ";");
        }
        return all;
    }
    int coins() const { return service<IPlayerPersistenceManager>().player()->coins.getCurrency(); }
    std::string ownId() const { return machine.device.id; }
};

enum class Choice { NONE, SERVER, DEVICE };

}

TEST_F(SignIn, EveryWayOutEndsOnceAndLosesNothing) {
    const std::string own = ownId();
    const struct Case {
        const char* what;
        std::string live, synchronized, lastDeviceId;
        int status;
        Choice choice;
        const char *uploads, *info;
        int coins;
    } CASES[] = {
        {"unchanged", PROFILE, PROFILE, own, 0, Choice::NONE, "", "Auth Completed", 300},
        {"changed here", RICHER, PROFILE, own, 0, Choice::NONE, "301 coins, level 5, stamp 1500;", "Auth Completed", 301},
        {"keep the server's", RICHER, PROFILE, "d2", 0, Choice::SERVER, "force 300 coins, level 5, stamp 1500;",
         "Conflict resolved", 300},
        {"keep the device's", RICHER, PROFILE, "d2", 0, Choice::DEVICE, "force 301 coins, level 5, stamp 1500;",
         "Conflict resolved", 301},
        {"first start", "", "", "d2", 0, Choice::NONE, "", "Auth Completed", 300},
        {"given from afar", RICHER, PROFILE, own, 8, Choice::NONE, "", "Mandatory update applied", 300},
        {"damaged here", "\x01 cut sho", PROFILE, own, 0, Choice::NONE, "", "Auth Completed", 300},
        {"reset", RICHER, PROFILE, own, 16, Choice::NONE, "force 1200 coins, level 1, stamp 7;", "Auth Completed", 1200},
        {"an account without profile", RICHER, PROFILE, own, 2, Choice::NONE, "force 301 coins, level 5, stamp 7;",
         "Auth Completed", 301},
        {"no account", RICHER, PROFILE, own, 1, Choice::NONE, "force 301 coins, level 5, stamp 7;", "Auth Completed", 301},
        {"refused", RICHER, PROFILE, own, 6, Choice::NONE, "", "sign-in refused: status 6 (SERVICE_UNAVAILABLE)", 301},
        {"installed anew, then played offline", play(1, 100, 0, 9), "", own, 0, Choice::SERVER,
         "force 300 coins, level 5, stamp 1500;", "Conflict resolved", 300},
        {"installed anew, but further than the server", play(6, 100, 200), "", own, 0, Choice::NONE,
         "300 coins, level 6, stamp 1500;", "Auth Completed", 300},
    };
    for (const Case& one : CASES) {
        SCOPED_TRACE(one.what);
        GameSession::beginRun();
        machine.files.contents.clear(), machine.http.requests.clear(), infos.clear();
        machine.files.contents["/data/playerDataTimestamp.json"] = "7";
        store(one.live, one.synchronized);
        serverHas(PROFILE, one.lastDeviceId, one.status);
        start();
        ASSERT_EQ(conflict() != nullptr, one.choice != Choice::NONE);
        if (one.choice != Choice::NONE) {
            EXPECT_TRUE(infos.empty()) << "the player hasn't chosen yet";
            choose(one.choice == Choice::SERVER);
            conflict()->onConfirmClicked();
            app->run(0.5f, FRAME);
        }
        EXPECT_EQ(infos, std::vector<std::string>{one.info});
        EXPECT_EQ(uploads(), one.uploads);
        EXPECT_EQ(coins(), one.coins);
        EXPECT_TRUE(GameSession::Instance()->isAuthProcessComplete());
        scene::find("Popups")->destroyNow();
    }
}

TEST_F(SignIn, TheNewerGameGoesOnAndNoneGivesWayUnaskedToALesserOne) {
    const std::string own = ownId();
    const struct {
        const char* what;
        std::string live, synchronized, server, lastDeviceId;
        const char* goesOn;
    } CASES[] = {
        {"a life was lost offline", play(5, 1, 0, 9), play(5, 1, 0, 5), play(5, 1, 0, 5), own, "device's"},
        {"a life was lost, another device has won", play(5, 1, 0, 9), play(5, 1, 0, 5), play(6, 2, 0, 7), "d2", "server's"},
        {"coins were bought, another device has won", play(5, 1, 75, 9), play(5, 1, 0, 5), play(6, 2, 0, 7), "d2", "asked"},
        {"an upload that was given up came late", play(6, 2, 0, 9), play(6, 2, 0, 9), play(5, 1, 0, 5), own, "device's"},
        {"another device's came late", play(5, 9, 0, 9), play(5, 9, 0, 9), play(5, 1, 0, 5), "d2", "asked"},
        {"and another device went on from it", play(6, 2, 0, 9), play(6, 2, 0, 9), play(5, 3, 0, 9), "d2", "asked"},
        {"brought back from an old copy", play(5, 1, 0, 5), play(5, 1, 0, 5), play(9, 4, 0, 8), own, "server's"},
        {"and played before the connection came", play(6, 2, 0, 9), play(5, 1, 0, 5), play(9, 4, 0, 8), own, "asked"},
        {"lost, and the server was put back", "", play(9, 4, 0, 8), play(5, 1, 0, 5), own, "device's"},
    };
    for (const auto& [what, live, synchronized, server, lastDeviceId, goesOn] : CASES) {
        SCOPED_TRACE(what);
        GameSession::beginRun();
        machine.files.contents.clear(), machine.http.requests.clear();
        store(live, synchronized);
        serverHas(server, lastDeviceId);
        start();
        const bool isServers = coins() == JsonDocument(server).root().find("Coins")->find("freeCoins")->as<int>();
        EXPECT_STREQ(conflict() ? "asked" : isServers && uploads().empty() ? "server's" : "device's", goesOn);
        scene::find("Popups")->destroyNow();
    }
}

TEST_F(SignIn, WhatThePlayerChoseIsSettledThoughItsUploadIsLost) {
    const struct {
        bool isRemote;
        int uploaded; // when the other device's game was
        const char* uploads;
    } CASES[] = {
        {true, 99, ""}, {true, 3, "force 2 coins, level 6, stamp 1500;"}, {false, 99, "force 1 coins, level 5, stamp 1500;"}};
    for (const auto& [isRemote, uploaded, expected] : CASES) {
        GameSession::beginRun();
        machine.files.contents.clear(), machine.http.requests.clear();
        store(play(5, 1, 0, 9), play(4, 1, 0, 5));
        serverHas(play(6, 2, 0, uploaded), "d2");
        const auto stores = std::exchange(replies["uploadUserData"], [](const auto&) { return HttpReply{0, "lost", {}, {}}; });
        start();
        choose(isRemote);
        conflict()->onConfirmClicked();
        app->run(0.5f, FRAME);
        EXPECT_EQ(service<IPlayerPersistenceManager>().player()->uploadDataTime, std::max(9, uploaded))
            << "the other device would ask again";
        scene::find("Popups")->destroyNow();

        const auto files = machine.files.contents;
        GameSession::beginRun();
        machine.files.contents = files, machine.http.requests.clear();
        replies["uploadUserData"] = stores;
        start();
        EXPECT_FALSE(conflict()) << "asked again";
        EXPECT_EQ(coins(), isRemote ? 2 : 1);
        EXPECT_EQ(uploads(), expected);
        scene::find("Popups")->destroyNow();
    }
}

TEST_F(SignIn, WhoGoesOnWhileThePlayerChoosesIsNotOverwritten) {
    store(play(5, 1, 0, 9), play(4, 1, 0, 5));
    serverHas(play(6, 2, 0, 99), "d2");
    start();
    reply("getUserData",
          R"({"status_code":0,"data":{"userData":)" + play(7, 3, 0, 199) + R"(,"lastDeviceId":"d2","timestamp":1600}})");
    choose(true);
    conflict()->onConfirmClicked();
    app->run(0.5f, FRAME);
    EXPECT_EQ(coins(), 3);
    EXPECT_EQ(uploads(), "");
}

TEST_F(SignIn, TheWholeStartWaitsTenSecondsAndAsLongAsThePlayerChooses) {
    replies["getUserData"] = [](const HttpRequest&) { return std::nullopt; };
    replies["getConfigs"] = [&](const HttpRequest&) {
        return engine().clock.time < 6 ? std::nullopt : std::optional(json(R"({"status_code":0,"data":{"configs":[]}})"));
    };
    GameSession::Instance();
    app->run(9.5f, FRAME);
    EXPECT_FALSE(GameSession::Instance()->areConfigsReady);
    app->run(1, FRAME);
    EXPECT_TRUE(GameSession::Instance()->areConfigsReady);
    serverHas(PROFILE, "d2");
    app->run(1, FRAME);
    EXPECT_EQ(coins(), 1200) << "an answer that comes later counts for nothing";

    GameSession::beginRun();
    replies["getConfigs"] = [](const HttpRequest&) { return std::nullopt; };
    store(RICHER, PROFILE);
    start();
    app->run(20, FRAME);
    ASSERT_TRUE(conflict());
    choose(true);
    conflict()->onConfirmClicked();
    app->run(0.5f, FRAME);
    EXPECT_EQ(infos, std::vector<std::string>{"Conflict resolved"});
}

TEST_F(SignIn, WhoHasAGameAndTheNextLevelWaitsForTheSignInAlone) {
    replies["getConfigs"] = replies["getLevels"] = [](const HttpRequest&) { return std::nullopt; };
    for (const int level : {5, 5000}) {
        GameSession::beginRun();
        store(play(level, 100, 200), play(level, 100, 200));
        serverHas(play(level, 100, 200), ownId());
        start(false);
        EXPECT_TRUE(GameSession::Instance()->isAuthProcessComplete());
        EXPECT_EQ(GameSession::Instance()->areConfigsReady, level == 5);
    }
}

TEST_F(SignIn, UnusableAnswersLeaveTheProfileAlone) {
    const struct {
        const char *what, *command;
        std::string body;
        const char* info;
    } CASES[] = {
        {"a web page", "getUserData", "<html>", "unreadable reply: "},
        {"no data", "getUserData", R"({"status_code":0})", "the reply has no data"},
        {"no profile", "getUserData", R"({"status_code":0,"data":{"timestamp":3}})", "the server sent no profile"},
        {"an empty profile", "getUserData", R"({"status_code":0,"data":{"userData":{}}})", "the server sent no profile"},
        {"its data twice", "getUserData", R"({"status_code":0,"data":{"userData":)" + PROFILE + R"(},"data":{}})", "conflict"},
        {"an upload that kept half", "uploadUserData", R"({"status_code":0,"data":{"userData":{"currentLevel":5}}})",
         "the reply to the upload has no profile"},
        {"a mandatory nothing", "getUserData", R"({"status_code":8})", "the server sent no profile"},
        {"a status beyond all", "getUserData", R"({"status_code":2147483647})", "sign-in refused: status 2147483647 (unknown)"},
        {"another device was faster", "uploadUserData", R"({"status_code":4})", "conflict"},
        {"an upload refused", "uploadUserData", R"({"status_code":17})", "upload refused: status 17 (UPLOAD_FAIL)"},
        {"an upload that kept nothing", "uploadUserData", R"({"status_code":0,"data":{}})",
         "the reply to the upload has no profile"},
    };
    for (const auto& [what, command, body, info] : CASES) {
        SCOPED_TRACE(what);
        GameSession::beginRun();
        infos.clear();
        store(RICHER, PROFILE);
        serverHas(PROFILE, ownId());
        reply(command, body);
        start(false);
        ASSERT_EQ(infos.size(), 1u);
        EXPECT_TRUE(infos[0].starts_with(info)) << infos[0];
        EXPECT_EQ(coins(), 301);
    }
}

TEST_F(SignIn, AnAccountFromTheTimeOfHammersAloneGoesOn) {
    std::string old = PROFILE;
    const std::size_t boosters = old.find(R"("InGameBoosters")");
    old.replace(boosters, old.find(R"(,"LivesData")") - boosters, R"("HammerBooster":{"count":7})");
    serverHas(old, "d2");
    start();
    EXPECT_EQ(coins(), 300);
    EXPECT_EQ(service<IPlayerPersistenceManager>().player()->inGameBoosters.getCount(InGameBoosterTypes::HAMMER, true), 7);
}

TEST_F(SignIn, ALostGameGoesOnWhereTheServerLastKnewIt) {
    for (const char* left : {"\x01 cut sho", ""}) { // the second: a kill or a full disk came before the new file
        GameSession::beginRun();
        machine.files.contents.clear(), infos.clear();
        store(left, PROFILE);
        start();
        EXPECT_EQ(infos, std::vector<std::string>{"HTTP status 404"});
        EXPECT_EQ(coins(), 300);
        scene::find("Popups")->destroyNow();

        auto files = machine.files.contents;
        files.erase("/data/SynchronizedPlayerData.json"); // a disk that damaged one file may damage the next
        GameSession::beginRun();
        machine.files.contents = files;
        start();
        EXPECT_EQ(coins(), 300) << "after a kill, too: a new game would be sent over the server's";
        scene::find("Popups")->destroyNow();
    }
}

TEST_F(SignIn, WithoutAWayToAskNothingIsSent) {
    store(RICHER, PROFILE);
    serverHas(PROFILE, "d2");
    start(false);
    EXPECT_EQ(infos, std::vector<std::string>{"conflict"});
    EXPECT_EQ(uploads(), "");
    EXPECT_EQ(coins(), 301);
}

// Installed anew or brought back from a copy, a game must not take the place of what the same device had reached before.
TEST_F(SignIn, AGameBegunOfflineIsUploadedOnceTheServersIsKnown) {
    replies["getUserData"] = [](const HttpRequest&) { return HttpReply{0, "no answer", {}, {}}; };
    store(PROFILE, PROFILE);
    start();
    GameSession::Instance()->uploadUserData(); // a level is won with the connection back
    app->run(0.5f, FRAME);
    EXPECT_EQ(uploads(), "");
}

TEST_F(SignIn, AFirstStartMakesAnAccount) {
    reply("getUserData", R"({"status_code":1})");
    start();
    EXPECT_EQ(commands(), (std::vector<std::string>{"getConfigs", "getUserData", "createUser", "uploadUserData", "getLevels",
                                                    "getStarterPack", "getUserInbox"}));
    EXPECT_TRUE(uploads().starts_with("force 1200 coins, level 1"));
    EXPECT_EQ(infos, std::vector<std::string>{"Auth Completed"});
}

TEST_F(SignIn, TheGiftsOfForgottenChestsAreTold) {
    PlayerData won;
    readJson(PROFILE, won);
    won.setChestsToOpen(1);
    store(writeJson(won), writeJson(won));
    serverHas(writeJson(won), ownId());
    start();
    EXPECT_GT(coins(), 300);
    EXPECT_EQ(uploads(), concat(coins(), " coins, level 5, stamp 1500;"));
}

TEST_F(SignIn, TheConflictIsSettledByTheLastTap) {
    store(RICHER, PROFILE);
    serverHas(PROFILE, "d2");
    start();
    AccountConflictPopup* popup = conflict();
    EXPECT_EQ(part("Local", "Coins").get<Text>()->text, "301");
    EXPECT_EQ(part("Remote", "Level").get<Text>()->text, "Level 5");
    const auto isTicked = [&](const char* name) { return part(name, "Tick").isActive(); };

    popup->onConfirmClicked();
    EXPECT_TRUE(popup->isOpen());
    choose(true);
    EXPECT_TRUE(isTicked("Remote") && !isTicked("Local"));
    choose(false);
    EXPECT_TRUE(isTicked("Local") && !isTicked("Remote"));
    popup->onConfirmClicked();
    popup->onConfirmClicked();
    app->run(0.5f, FRAME);
    EXPECT_EQ(uploads().find("301 coins"), 6u);
    EXPECT_EQ(std::ranges::count(uploads(), ';'), 1);
}

TEST_F(SignIn, APackPaidForWhileThePlayerChoosesIsNotGivenUpUnseen) {
    store(RICHER, PROFILE);
    serverHas(PROFILE, "d2");
    start();
    service<IPlayerPersistenceManager>().player()->coins.setPaidCoins(700);
    const auto takeServers = [&] {
        choose(true);
        conflict()->onConfirmClicked();
        app->run(0.5f, FRAME);
    };
    takeServers();
    ASSERT_TRUE(conflict() && conflict()->isOpen());
    conflict()->onConfirmClicked(); // the second of two quick taps
    EXPECT_EQ(coins(), 801);
    EXPECT_EQ(part("Local", "Coins").get<Text>()->text, "801");
    takeServers();
    EXPECT_EQ(coins(), 300);
}

TEST_F(SignIn, TheCardsTellWhatDiffers) {
    PlayerData here, there;
    here.currentLevel = there.currentLevel = 5;
    here.name = "Ann";
    there.inGameBoosters.setCount(InGameBoosterTypes::DICE, 7);
    store(writeJson(here), PROFILE);
    serverHas(writeJson(there), "d2");
    start();
    const auto counts = [&](const char* name) { // of furniture, stars and boosters
        std::string all;
        for (const Text* text : part(name, "Belongings").findAll<Text>()) all += text->text + ' ';
        return all;
    };
    EXPECT_EQ(part("Local", "Name").get<Text>()->text, "Ann");
    EXPECT_EQ(part("Remote", "Name").get<Text>()->text, "Player");
    EXPECT_EQ(counts("Local"), "0 0 0 ");
    EXPECT_EQ(counts("Remote"), "0 0 7 ");
}

TEST_F(SignIn, AGameThatGaveWayStaysAwayAfterAKill) {
    const std::string further = play(9, 50, 0);
    store(RICHER, PROFILE);
    serverHas(further, "d2");
    start();
    choose(true);
    conflict()->onConfirmClicked();
    app->run(0.5f, FRAME);

    const auto files = machine.files.contents;
    GameSession::beginRun();
    machine.files.contents = files, machine.http.requests.clear();
    scene::find("Popups")->destroyNow();
    serverHas(further, ownId());
    start();
    EXPECT_EQ(uploads(), "");
    EXPECT_EQ(coins(), 50);
}

TEST_F(SignIn, AnUpdateIsDemandedWithItsNotes) {
    store(PROFILE, PROFILE);
    reply("getUserData", R"({"status_code":6,"data":{"appllicationUpdate":true,"rtba":true,
        "releaseNotes":{"1.2.0":"B","x":"?","1.10.0":"C","99999999999999.0.0":"D","0.9.9":"A"}}})");
    start();
    EXPECT_TRUE(service<IApplicationUpdateChecker>().needToUpdate());
    EXPECT_EQ(service<IApplicationUpdateChecker>().getText(), "D\nC\nB\nA\n?\n");
    scene::load("TransitionScene");
    app->run(1, FRAME);
    EXPECT_TRUE(::isShown<MandatoryUpdatePopup>());
    EXPECT_EQ(::part<MandatoryUpdatePopup>().notes->text, "D\nC\nB\nA\n?\n");
    EXPECT_TRUE(service<IPlayerPersistenceManager>().player()->settings.rtba);
}

TEST_F(SignIn, AGameBegunOfflineSignsInFromTheLobbyAlone) {
    const auto wait = [&](const char* scene) { scene::load(scene), app->run(1, FRAME); };
    for (const bool isElsewhere : {false, true}) {
        GameSession::beginRun();
        machine.files.contents.clear(), machine.http.requests.clear();
        store(PROFILE, PROFILE);
        replies["getUserData"] = [](const HttpRequest&) { return HttpReply{0, "no answer", {}, {}}; };
        GameSession::Instance();
        wait("TransitionScene");
        --service<IPlayerPersistenceManager>().player()->livesData.lives;

        replies["getUserData"] = [](const HttpRequest&) { return std::nullopt; };
        wait("TransitionScene");
        wait("GameScene");
        serverHas(isElsewhere ? play(9, 50, 0) : play(4, 50, 0), isElsewhere ? "d2" : ownId());
        app->run(1, FRAME);
        EXPECT_EQ(coins(), 300) << "never inside a level";
        wait("TransitionScene");
        EXPECT_EQ(coins(), isElsewhere ? 50 : 300);
        EXPECT_EQ(uploads(), isElsewhere ? "" : "300 coins, level 5, stamp 1500;");
        EXPECT_EQ(::part<PlayLevelButton>().levelLabel->text, isElsewhere ? "Level 9" : "Level 5");
        machine.http.requests.clear();
        wait("TransitionScene");
        EXPECT_EQ(std::ranges::count(commands(), "getUserData"), 0) << "once is enough";
    }
}

TEST_F(SignIn, AGameThatHasJustBegunGivesWayUnasked) {
    replies["getUserData"] = [](const HttpRequest&) { return std::nullopt; };
    scene::load("Lobby");
    app->run(15, FRAME);
    EXPECT_EQ(::part<PlayLevelButton>().levelLabel->text, "Level 1");
    auto inventory = *service<IConfigProvider>().getConfig<InitialInventoryConfig>(); // a newer document gives new players more
    ++inventory.coins;
    service<IConfigProvider>().setConfig(std::make_shared<InitialInventoryConfig>(inventory));
    serverHas(play(50, 7, 0), "d2");
    scene::load("TransitionScene");
    app->run(1, FRAME);
    EXPECT_EQ(::part<PlayLevelButton>().levelLabel->text, "Level 50");
}

TEST_F(SignIn, WhoIsRefusedInTheLobbyIsAskedThere) {
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    scene::load("TransitionScene");
    app->run(1, FRAME);
    reply("uploadUserData", R"({"status_code":4})"), serverHas(play(9, 50, 0, 99), "d2"); // another device has played
    ++service<IPlayerPersistenceManager>().player()->currentLevel;
    GameSession::Instance()->uploadUserData();
    app->run(1, FRAME);
    ASSERT_TRUE(conflict());
    choose(true);
    conflict()->onConfirmClicked();
    app->run(1, FRAME);
    EXPECT_EQ(::part<PlayLevelButton>().levelLabel->text, "Level 9");
}

TEST_F(SignIn, AnAnswerOlderThanTheLastUploadCountsForNothing) {
    store(PROFILE, PROFILE);
    serverHas(PROFILE, "d2");
    scene::load("TransitionScene");
    app->run(1, FRAME);
    const auto earn = [&] {
        GameSession::Instance()->AddFreeCoins(50);
        GameSession::Instance()->uploadUserData();
        app->run(1, FRAME);
    };
    const auto stores = std::exchange(replies["uploadUserData"], [](const auto&) { return HttpReply{0, "lost", {}, {}}; });
    replies["getUserData"] = [](const HttpRequest&) { return std::nullopt; }; // the lobby asks, and the answer takes its time
    earn();
    replies["uploadUserData"] = stores;
    earn();
    serverHas(PROFILE, "d2");
    app->run(1, FRAME);
    EXPECT_EQ(coins(), 400);
    EXPECT_FALSE(conflict());
}

TEST_F(SignIn, AnUploadWaitsForTheOneBefore) { // else the older game could arrive last
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    start();
    const auto stores = std::exchange(replies["uploadUserData"], [](const auto&) { return std::nullopt; });
    for (int i = 0; i < 2; ++i) {
        GameSession::Instance()->AddFreeCoins(50);
        GameSession::Instance()->uploadUserData();
        app->run(1, FRAME);
    }
    EXPECT_EQ(uploads(), "350 coins, level 5, stamp 1500;");
    replies["uploadUserData"] = stores;
    app->run(1, FRAME);
    EXPECT_EQ(uploads(), "350 coins, level 5, stamp 1500;400 coins, level 5, stamp 2000;");
}

TEST_F(SignIn, OfTwoUploadsInOneSecondTheLastIsTheNewer) {
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    start();
    const auto getStar = [&] {
        service<IPlayerPersistenceManager>().player()->playerStarsManager.AddStars(1);
        GameSession::Instance()->uploadUserData();
        app->run(0.1f, FRAME);
    };
    getStar();
    serverHas(machine.files.contents.at("/data/SynchronizedPlayerData.json"), ownId());
    replies["uploadUserData"] = [](const auto&) { return HttpReply{0, "lost", {}, {}}; };
    getStar();
    scene::find("Popups")->destroyNow();

    const auto files = machine.files.contents;
    GameSession::beginRun();
    machine.files.contents = files;
    start();
    EXPECT_EQ(service<IPlayerPersistenceManager>().player()->playerStarsManager.stars(), 2);
}

TEST_F(SignIn, ASpentStarStaysSpentThoughTheServerHasNotHeardOfIt) {
    const auto stars = []() -> PlayerStarsManager& { return service<IPlayerPersistenceManager>().player()->playerStarsManager; };
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    start();
    scene::find("Popups")->destroyNow();
    stars().AddStars(1);
    GameSession::Instance()->uploadUserData();
    app->run(0.1f, FRAME);
    GameSession::Instance()->useStarOnRoom();
    app->pause(true), app->pause(false);

    const auto files = machine.files.contents;
    GameSession::beginRun();
    machine.files.contents = files;
    reply("getUserData", R"({"status_code":0,"data":{"userData":)" + files.at("/data/SynchronizedPlayerData.json") +
                             R"(,"lastDeviceId":")" + ownId() + R"(","timestamp":2000}})");
    start();
    EXPECT_EQ(stars().stars(), 0);
}

TEST_F(SignIn, WhatTheServerDemandsIsDoneOnce) {
    replies["uploadUserData"] = [](const HttpRequest&) { return HttpReply{0, "lost", {}, {}}; };
    for (const int status : {8, 16}) { // given from afar, reset
        GameSession::beginRun();
        machine.files.contents.clear();
        store(PROFILE, PROFILE);
        replies["getUserData"] = [](const HttpRequest&) { return HttpReply{0, "no answer", {}, {}}; };
        scene::load("TransitionScene");
        app->run(5, FRAME);
        serverHas(play(7, 50, 0), ownId(), status);
        int lobbies = 0;
        const Listener listener = scene::changed.add([&](const std::string&, const std::string&) { ++lobbies; });
        app->run(60, FRAME);
        scene::changed.remove(listener);
        EXPECT_EQ(lobbies, 1) << status;
        EXPECT_EQ(coins(), status == 8 ? 50 : 1200);
    }
}

TEST_F(SignIn, WhoHasPressedPlayIsLeftInPeace) {
    objects::awaitPages();
    store(PROFILE, PROFILE);
    replies["getUserData"] = [](const HttpRequest&) { return HttpReply{0, "no answer", {}, {}}; };
    scene::load("TransitionScene");
    app->run(1, FRAME);
    replies["getUserData"] = [](const HttpRequest&) { return std::nullopt; };
    service<ISceneDataManager>().LoadScene(Scenes::TransitionScene);
    objects::pagesArrived();
    app->run(1, FRAME);
    service<ISceneDataManager>().LoadScene(Scenes::GameScene);
    serverHas(play(9, 50, 0), "d2");
    app->run(1, FRAME);
    EXPECT_TRUE(scene::isEnding());
    objects::pagesArrived();
    app->run(1, FRAME);
    EXPECT_EQ(scene::name(), "GameScene");
    EXPECT_EQ(coins(), 300);
}

// Documents and levels

TEST_F(ServerLink, NewerDocumentsHoldAtOnceAndStay) {
    const auto shop = [](int version) { return concat(R"({"name":"shop","items":[],"version":)", version, '}'); };
    const auto economy = [](int version) {
        return concat(R"({"name":"economy","livesBooster":777,"levelBoosters":{},"preLevelBoosters":{},"endLevelBoosters":{},)",
                      R"("levelComplete":{},"version":)", version, '}');
    };
    machine.files.contents = {{"/cache/Configs/shop_5.cache", wrapText(shop(5))},
                              {"/cache/Configs/economy_2.cache", wrapText(economy(2))}};
    reply("getConfigs", concat(R"({"status_code":0,"data":{"configs":[)", shop(4), ',', economy(3),
                               R"(,{"name":"newDoc","version":1},null,{"name":"levels","version":9}]}})"));
    GameSession::Instance();
    const std::string& asked = machine.http.requests.at(0).body;
    EXPECT_TRUE(asked.starts_with(R"({"data":{"configs":[{"name":"rewards","version":1},{"name":"shop","version":5},)")) << asked;
    EXPECT_NE(asked.find(R"({"name":"economy","version":2})"), std::string::npos);
    app->run(0.5f, FRAME);
    EXPECT_EQ(GameSession::Instance()->getLivesPrice(), 777);
    EXPECT_TRUE(machine.log.has("[ConfigLoader] selected local config shop because local version is greater or equal"));
    EXPECT_TRUE(machine.log.has("[ConfigLoader] replaced local config economy by remote config with version : 3"));
    EXPECT_TRUE(machine.log.has("[ConfigManager] the new config [levels] is left out: maxLevel is missing"));
    EXPECT_GT(service<IConfigProvider>().getConfig<LevelsConfig>()->maxLevel, 0);
    EXPECT_EQ(machine.files.list("/cache/Configs"),
              (std::vector<std::string>{"economy_3.cache", "newDoc_1.cache", "shop_4.cache"}));

    GameSession::beginRun();
    machine.reachability.isUp = false;
    GameSession::Instance();
    EXPECT_EQ(service<IConfigProvider>().getConfig<EconomyConfig>()->livesBooster, 777);
}

TEST_F(ServerLink, LevelsComePageByPageOrTheDownloadFails) {
    const auto page = [](int number, int count, int status = 0) {
        return concat(R"({"status_code":)", status, R"(,"data":{"rows":[{"data":{"countOfMoves":)", number, R"(},"level":)",
                      100 + number, R"(,"version":0,"timestamp":)", 2'000'000'000 + number, R"(}],"count":)", count,
                      R"(,"page":)", number, R"(,"limit":200}})");
    };
    const std::string rowsAlone = R"({"data":{"rows":[{"data":{},"level":104}]}})";
    std::vector<std::string> endless;
    for (int number = 1; number <= 101; ++number) endless.push_back(page(number, INT_MAX));
    const struct {
        const char* what;
        std::vector<std::string> pages;
        double percent;
    } CASES[] = {
        {"whole", {page(1, 450), page(2, 450), page(3, 450)}, 1},
        {"one page that ends in time", {page(1, 200)}, 1},
        {"rows alone", {rowsAlone}, 1},
        {"rows alone in between", {page(1, 450), rowsAlone}, 0},
        {"refused in between", {page(1, 450), page(2, 450, 6)}, 0},
        {"another page than the one asked for", {page(1, 450), page(1, 450)}, 0},
        {"pages without rows", {R"({"status_code":0,"data":{"count":5,"page":1,"limit":0}})"}, 0},
        {"nothing", {R"({"status_code":0})"}, 0},
        {"pages without end", endless, 0},
    };
    GameSession::Instance();
    app->run(0.5f, FRAME);
    auto& downloader = service<ILevelsDownloader>();
    int completed = 0;
    downloader.onDownloadComplete.add([&] { ++completed; });
    for (const auto& one : CASES) {
        SCOPED_TRACE(one.what);
        std::size_t next = 0;
        machine.http.requests.clear(), completed = 0;
        replies["getLevels"] = [&](const HttpRequest&) { return json(one.pages.at(next++)); };
        downloader.startDownload();
        EXPECT_TRUE(downloader.isLoading() && downloader.loadPercent() == 0);
        app->run(8, FRAME);
        EXPECT_EQ(next, one.pages.size());
        EXPECT_EQ(completed, 1);
        EXPECT_FALSE(downloader.isLoading());
        EXPECT_EQ(downloader.loadPercent(), one.percent);

        reply("getLevels", R"({"status_code":0,"data":{"rows":[],"count":0,"page":1,"limit":200}})");
        downloader.startDownload();
        EXPECT_NE(machine.http.requests.back().body.find(R"("timestamp":2000000003)"), std::string::npos)
            << "of the last whole one";
        app->run(0.2f, FRAME);
    }
    EXPECT_TRUE(service<ILevelPersistenceManager>().getLevel({103, 0}));
    EXPECT_TRUE(service<ILevelPersistenceManager>().getLevel({104, 0}));
}

TEST_F(ServerLink, WhoHasAllLevelsAsksForNewerOnesOnly) {
    machine.files.contents["/cache/levelsTimestamp.json"] = "2000000003";
    GameSession::Instance();
    app->run(1, FRAME); // there are none
    service<ILevelsDownloader>().startDownload();
    EXPECT_NE(machine.http.requests.back().body.find(R"("timestamp":2000000003)"), std::string::npos);
}

TEST_F(ServerLink, ALevelThatWasClearedAwayIsAskedForAgain) {
    GameSession::Instance();
    app->run(1, FRAME);
    service<ILevelPersistenceManager>().setLevel(LevelVO{}, {4002, 1}, 0);
    service<IPlayerPersistenceManager>().player()->currentLevel = 4001;
    auto levels = std::make_shared<LevelsConfig>();
    levels->name = LevelsConfig::NAME, levels->maxLevel = 5000;
    service<IConfigProvider>().setConfig(levels);
    service<ILevelsDownloader>().startDownload();
    EXPECT_NE(machine.http.requests.back().body.find(R"("level":4000)"), std::string::npos);
}

TEST_F(ServerLink, ALevelThatIsReachedWithoutItsFileIsAskedForOnce) {
    scene::load("TransitionScene");
    app->run(1, FRAME);
    auto levels = std::make_shared<LevelsConfig>();
    levels->name = LevelsConfig::NAME, levels->maxLevel = 5000;
    service<IConfigProvider>().setConfig(levels);
    service<ILevelPersistenceManager>().setLevel(LevelVO{}, {5000, 1}, 0);
    const auto rowOf = [](int number, const std::string& data) {
        return json(concat(R"({"status_code":0,"data":{"rows":[{"data":)", data, R"(,"level":)", number,
                           R"(,"version":1,"timestamp":1}],"count":1,"page":1,"limit":200}})"));
    };
    const struct {
        const char* what;
        int level;
        HttpReply reply;
        int requests; // of two presses
        bool isThere;
    } CASES[] = {
        {"no answer", 4000, {0, "lost", {}, {}}, 2, false},
        {"one that no game can play", 4000, rowOf(4000, "{}"), 1, false},
        {"all are won", 5001, rowOf(5001, "{}"), 0, false},
        {"a good one", 4001, rowOf(4001, service<ILevelPersistenceManager>().getLevel({1, 0})->rawData.text), 1, true},
    };
    for (const auto& one : CASES) {
        SCOPED_TRACE(one.what);
        replies["getLevels"] = [&](const HttpRequest&) { return one.reply; };
        service<IPlayerPersistenceManager>().player()->currentLevel = one.level;
        machine.http.requests.clear();
        for (int press = 0; press < 2; ++press) {
            part<BasePopupManager>().ShowStartLevelPopup();
            app->run(1, FRAME);
        }
        EXPECT_EQ(std::ranges::count(commands(), "getLevels"), one.requests);
        EXPECT_EQ(part<StartLevelPopup>().isOpen(), one.isThere);
    }
}

TEST_F(SignIn, LevelsThatALateDocumentOffersComeInTheSameSession) {
    store(play(5000, 100, 200), play(5000, 100, 200));
    serverHas(play(5000, 100, 200), ownId());
    replies["getConfigs"] = [&](const HttpRequest&) {
        return engine().clock.time < 1 ? std::nullopt
                                       : std::optional(json(R"({"status_code":0,"data":{"configs":[)"
                                                            R"({"name":"levels","version":9,"maxLevel":5000}]}})"));
    };
    replies["getLevels"] = [](const HttpRequest& request) {
        const bool isAskedFor = request.body.find(R"("maxLevel":5000)") != std::string::npos;
        return json(isAskedFor ? R"({"status_code":0,"data":{"rows":[{"data":{},"level":5000,"version":1,"timestamp":1}],)"
                                 R"("count":1,"page":1,"limit":200}})"
                               : R"({"status_code":0,"data":{"rows":[],"count":0,"page":1,"limit":200}})");
    };
    start(false);
    app->run(2, FRAME);
    EXPECT_EQ(service<ILevelProgression>().getMaxLevel().id, 5000);
    EXPECT_EQ(std::ranges::count(commands(), "getLevels"), 2);
}

// Connection and sessions

TEST_F(ServerLink, TheConnectionIsToldWhenItChanges) {
    GameSession::Instance();
    auto& checker = service<IConnectionChecker>();
    std::string heard;
    checker.attachOnConnectionChanged(GameSession::Instance(), [&](bool isThere) { heard += isThere ? "on " : "off "; });
    EXPECT_EQ(heard, "") << "the first test isn't over";
    app->run(9, FRAME);
    EXPECT_EQ(heard, "on ");
    machine.reachability.isUp = false;
    app->run(3, FRAME);
    EXPECT_EQ(heard, "on ") << "one lost ping is not enough";
    app->run(12, FRAME);
    EXPECT_EQ(heard, "on off ");
    machine.reachability.isUp = true;
    app->run(9, FRAME);
    EXPECT_EQ(heard, "on off on ");
}

TEST_F(ServerLink, ComingBackAfterABreakAsksAnew) {
    GameSession::Instance();
    app->run(0.5f, FRAME);
    const auto askedAfter = [&](int secondsAway) {
        machine.http.requests.clear();
        app->setCalendar(TICKS_OF_2023);
        app->pause(true);
        app->setCalendar(TICKS_OF_2023 + secondsAway * 10'000'000ll);
        app->pause(false);
        app->run(0.2f, FRAME);
        return commands();
    };
    using Commands = std::vector<std::string>;
    EXPECT_EQ(askedAfter(14), Commands{});
    EXPECT_EQ(askedAfter(15), (Commands{"getLevels", "getConfigs"}));

    replies["getLevels"] = [](const HttpRequest& request) -> std::optional<HttpReply> {
        if (request.body.find(R"("page":1)") == std::string::npos) return std::nullopt;
        return json(R"({"status_code":0,"data":{"rows":[],"count":300,"page":1,"limit":200}})");
    };
    EXPECT_EQ(std::ranges::count(askedAfter(15), "getLevels"), 2);
    EXPECT_EQ(std::ranges::count(askedAfter(15), "getLevels"), 0) << "the second page is still on its way";

    EXPECT_EQ(machine.notifications.pending.size(), 0u);
    app->pause(true);
    EXPECT_EQ(machine.notifications.pending.size(), 3u) << "lives are full: only the reminders";
}

TEST_F(ServerLink, WhoGoesOnTooEarlyIsTakenAlongAfterTheSignIn) {
    replies["getUserData"] = [](const HttpRequest&) { return std::nullopt; };
    GameSession::Instance();
    scene::load("Lobby");
    app->run(0.3f, FRAME);
    scene::first<RootScene>()->loadMapScene();
    app->run(0.1f, FRAME);
    EXPECT_EQ(scene::name(), "Lobby");
    reply("getUserData", R"({"status_code":1})");
    app->run(0.3f, FRAME);
    EXPECT_EQ(scene::name(), "TransitionScene");
}

// The social account

TEST_F(SignIn, LinkingAnAccountThatHasAGameAsksWhichOneStays) {
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    start();
    int ended = 0;
    const auto login = [&] {
        GameSession::Instance()->loginToFacebook([&] { ++ended; });
        app->run(0.2f, FRAME);
    };
    login();
    EXPECT_EQ(ended, 1) << "the player cancelled";

    machine.social.account = "f1", machine.social.profile = {{"first_name", "Ann"}};
    reply("facebookConnection", R"({"status_code":4,"data":{"userData":)" + play(20, 0, 900) + R"(,"timestamp":1800}})");
    login();
    EXPECT_EQ(service<IPlayerPersistenceManager>().player()->name, "Ann ");
    ASSERT_TRUE(conflict());
    EXPECT_EQ(ended, 1);
    machine.http.requests.clear();
    service<IClientServerAPI>().startUploadDataFlow(true);
    app->run(0.1f, FRAME);
    EXPECT_EQ(uploads(), "force 300 coins, level 5, stamp 1800;") << "it would take the place of the account's game";
    machine.http.requests.clear();
    choose(true);
    conflict()->onConfirmClicked();
    app->run(0.5f, FRAME);
    EXPECT_EQ(ended, 2);
    EXPECT_EQ(uploads(), "force 900 coins, level 20, stamp 1800 of f1;");
    EXPECT_EQ(coins(), 900);
}

TEST_F(SignIn, TheAccountsNameAloneIsNoGameToChoose) {
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    start();
    machine.social.account = "f1", machine.social.profile = {{"first_name", "Ann"}};
    reply("facebookConnection", R"({"status_code":0,"data":{"userData":)" + PROFILE + R"(,"timestamp":1500}})");
    GameSession::Instance()->loginToFacebook([] {});
    app->run(0.5f, FRAME);
    scene::find("Popups")->destroyNow();

    const auto files = machine.files.contents;
    GameSession::beginRun();
    machine.files.contents = files;
    serverHas(play(6, 100, 200, 99), "d2"); // another device of the account has gone on
    start();
    EXPECT_FALSE(conflict());
    EXPECT_EQ(service<IPlayerPersistenceManager>().player()->currentLevel, 6);
}

TEST_F(SignIn, AnAccountThatIsPlayedWhileThePlayerChoosesIsAskedAboutAnew) {
    const auto accountHas = [this](const std::string& profile, int stamp) {
        reply("facebookConnection", concat(R"({"status_code":4,"data":{"userData":)", profile, R"(,"timestamp":)", stamp, "}}"));
    };
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    start();
    machine.social.account = "f1";
    accountHas(play(20, 0, 900), 1800);
    GameSession::Instance()->loginToFacebook([] {});
    app->run(0.2f, FRAME);
    for (const char* expected : {"", "force 300 coins, level 5, stamp 1900 of f1;"}) {
        ASSERT_TRUE(conflict() && conflict()->isOpen());
        conflict()->onConfirmClicked(); // the second of two quick taps
        ASSERT_TRUE(conflict() && conflict()->isOpen());
        accountHas(play(21, 0, 950), 1900);
        choose(false);
        conflict()->onConfirmClicked();
        app->run(1, FRAME);
        EXPECT_EQ(uploads(), expected);
    }
}

TEST_F(SignIn, TheChosenGameIsSentThoughTheServerHasLinkedTheTwoMeanwhile) {
    const std::string answer = R"(,"data":{"userData":)" + play(20, 0, 900) + R"(,"timestamp":1800}})";
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    start();
    machine.social.account = "f1";
    reply("facebookConnection", R"({"status_code":4)" + answer);
    GameSession::Instance()->loginToFacebook([] {});
    app->run(0.2f, FRAME);
    ASSERT_TRUE(conflict());
    reply("facebookConnection", R"({"status_code":0)" + answer);
    choose(false);
    conflict()->onConfirmClicked();
    app->run(0.5f, FRAME);
    EXPECT_EQ(uploads(), "force 300 coins, level 5, stamp 1800 of f1;");
}

TEST_F(SignIn, WhoHasLoggedOutMeanwhileIsAskedNothing) {
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    start();
    machine.social.account = "f1";
    replies["facebookConnection"] = [](const HttpRequest&) { return std::nullopt; };
    GameSession::Instance()->loginToFacebook([] {});
    app->run(1, FRAME);
    GameSession::Instance()->logOutFacebook();
    reply("facebookConnection", R"({"status_code":4,"data":{"userData":)" + play(20, 0, 900) + R"(,"timestamp":1800}})");
    app->run(1, FRAME);
    EXPECT_FALSE(conflict());
}

TEST_F(SignIn, NobodyChoosesBeforeTheDevicesOwnGameIsKnown) {
    replies["getUserData"] = [](const HttpRequest&) { return HttpReply{0, "no answer", {}, {}}; };
    scene::load("TransitionScene"); // installed anew
    app->run(1, FRAME);
    machine.social.account = "f1";
    reply("facebookConnection", R"({"status_code":4,"data":{"userData":)" + play(20, 0, 900) + R"(,"timestamp":1800}})");
    int ended = 0;
    GameSession::Instance()->loginToFacebook([&] { ++ended; });
    app->run(1, FRAME);
    EXPECT_FALSE(conflict()) << "the game that the server has for this device would be lost";
    EXPECT_EQ(ended, 1);
    serverHas(play(50, 7, 0), ownId());
    app->run(65, FRAME);
    ASSERT_TRUE(conflict());
    EXPECT_EQ(part("Local", "Level").get<Text>()->text, "Level 50");
}

TEST_F(SignIn, LinkingAgainLeavesAloneWhatAnotherDeviceHasPlayed) {
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    start();
    machine.social.account = "f1";
    reply("facebookConnection", R"({"status_code":0,"data":{"userData":)" + play(20, 0, 900) + R"(,"timestamp":1800}})");
    GameSession::Instance()->loginToFacebook([] {});
    app->run(0.2f, FRAME);
    GameSession::Instance()->uploadUserData();
    app->run(0.1f, FRAME);
    EXPECT_EQ(uploads(), "300 coins, level 5, stamp 1500 of f1;") << "the server can see that it is older";
}

TEST_F(SignIn, ALinkThatIsAnsweredInALevelIsMadeInTheLobby) {
    const auto wait = [&](const char* scene) { scene::load(scene), app->run(35, FRAME); };
    store(PROFILE, PROFILE);
    serverHas(PROFILE, ownId());
    wait("TransitionScene");
    machine.social.account = "f1";
    replies["facebookConnection"] = [](const HttpRequest&) { return std::nullopt; };
    machine.http.requests.clear();
    GameSession::Instance()->loginToFacebook([] {});
    app->run(5, FRAME);
    EXPECT_EQ(std::ranges::count(commands(), "facebookConnection"), 1) << "two answers would ask the player twice";
    wait("GameScene");
    reply("facebookConnection", R"({"status_code":4,"data":{"userData":)" + play(20, 0, 900) + R"(,"timestamp":1800}})");
    app->run(1, FRAME);
    EXPECT_EQ(coins(), 300);
    const auto stores = std::exchange(replies["uploadUserData"], [](const auto&) { return HttpReply{0, "lost", {}, {}}; });
    wait("TransitionScene");
    ASSERT_TRUE(conflict());
    choose(true);
    conflict()->onConfirmClicked();
    app->run(1, FRAME);
    EXPECT_EQ(coins(), 900);

    machine.http.requests.clear();
    replies["uploadUserData"] = stores;
    wait("TransitionScene");
    EXPECT_FALSE(conflict()) << "asked again";
    EXPECT_NE(uploads().find("force 900 coins, level 20"), std::string::npos) << uploads();
    machine.http.requests.clear();
    wait("TransitionScene");
    EXPECT_EQ(std::ranges::count(commands(), "facebookConnection"), 0);

    GameSession::Instance()->logOutFacebook();
    replies["facebookConnection"] = [](const HttpRequest&) { return HttpReply{0, "lost", {}, {}}; };
    GameSession::Instance()->loginToFacebook([] {});
    app->run(1, FRAME);
    machine.http.requests.clear();
    wait("TransitionScene");
    EXPECT_GT(std::ranges::count(commands(), "facebookConnection"), 0) << "the server has unlinked it";
}
