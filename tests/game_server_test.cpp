// The server that the game is tested against, asked as the game asks it.
#include "core/build_settings.h"
#include "core/player_data.h"
#include "engine/binary.h"
#include "engine/headless.h"
#include "engine/text.h"
#include "played_server.h"

#include <gtest/gtest.h>

namespace {

using enum ClientServerAPICodes::StatusCode;
using ClientServerAPICodes::StatusCode;

struct ServerTest : testing::Test {
    GameServer server;
    ServerTest() {
        server.clock = [] { return 1'700'000'000; };
    }

    HttpReply post(std::string path, std::string body) {
        HttpReply came{-1, "", "", ""};
        server.receive({"POST", "http://127.0.0.1:8080/" + path, std::move(body)}, [&](HttpReply reply) { came = reply; });
        return came;
    }
    static std::string sign(const std::string& data, int t = 1'700'000'000) {
        return concat(R"({"data":)", data, R"(,"s":")", hex(md5(std::to_string(t) + Env::SIGN_SALT)), R"(","t":)", t, '}');
    }
    std::string ask(const std::string& command, const std::string& data) { return post(command, sign(data)).body; }
};

// "status_code", or "data.groups.0.groupName"
std::string member(const std::string& reply, const std::string& path) {
    const JsonDocument document(reply);
    std::optional<JsonValue> value = document.root();
    for (std::size_t from = 0; value && from < path.size();) {
        const std::size_t end = std::min(path.find('.', from), path.size());
        const std::string name = path.substr(from, end - from);
        if (value->kind() != JsonKind::LIST)
            value = value->find(name);
        else if (const std::size_t place = std::stoul(name); place < value->size())
            value = *std::next(value->begin(), static_cast<std::ptrdiff_t>(place));
        else
            value = std::nullopt;
        from = end + 1;
    }
    return value ? std::string(value->source()) : "none";
}

}

TEST_F(ServerTest, KeepsAccounts) {
    const std::string A = R"({"deviceId":"a","appVersion":"1"})", B = R"({"deviceId":"b","appVersion":"1"})";
    const auto upload = [](const char* device, int level, const std::string& timestamp, bool force, const char* id = "") {
        return concat(R"({"deviceId":")", device, R"(","facebookId":")", id, R"(","userData":{"currentLevel":)", level,
                      R"(, "own" : 1},"timestamp":)", timestamp, R"(,"forceUpdate":)", force ? "true" : "false", '}');
    };
    EXPECT_EQ(member(ask("getUserData", A), "status_code"), "1");
    EXPECT_EQ(ask("createUser", R"({"deviceId":"a","fbId":""})"), R"({"status_code":0})");
    const std::string fresh = ask("getUserData", A);
    EXPECT_EQ(member(fresh, "data.userData.LivesData.lives"), "5");
    EXPECT_EQ(member(fresh, "data.lastDeviceId"), R"("a")");
    EXPECT_EQ(member(fresh, "data.timestamp"), "1700000000");

    // Every upload is stored as it is and makes the account newer.
    std::string last = "1700000000";
    for (const auto& [level, timestamp, force] : {std::tuple(2, std::string("0"), false), {3, "0", true}, {4, "", false}}) {
        const std::string reply = ask("uploadUserData", upload("a", level, timestamp.empty() ? last : timestamp, force));
        EXPECT_EQ(member(reply, "status_code"), "0");
        EXPECT_EQ(member(reply, "data.userData"), concat(R"({"currentLevel":)", level, R"(, "own" : 1})"));
        EXPECT_GT(member(reply, "data.timestamp"), last);
        last = member(reply, "data.timestamp");
    }

    // A second device asks for the social id of the first, insists, and then shares the account.
    EXPECT_EQ(member(ask("facebookConnection", R"({"deviceId":"a","facebookId":"f1"})"), "status_code"), "0");
    EXPECT_EQ(member(ask("getUserData", A), "data.facebookId"), R"("f1")");
    ask("createUser", R"({"deviceId":"b","fbId":""})");
    ask("uploadUserData", upload("b", 1, "0", true, "f1"));
    EXPECT_EQ(member(ask("getUserData", A), "data.userData.currentLevel"), "4") << "logged in still, but never asked";
    const std::string refused = ask("facebookConnection", R"({"deviceId":"b","facebookId":"f1"})");
    EXPECT_EQ(member(refused, "status_code"), "4");
    EXPECT_EQ(member(refused, "data.userData.currentLevel"), "4");
    EXPECT_EQ(member(refused, "data.timestamp"), last);
    ask("uploadUserData", upload("b", 7, "0", true, "f1"));
    EXPECT_EQ(member(ask("getUserData", A), "data.userData.currentLevel"), "7");
    EXPECT_EQ(member(ask("getUserData", A), "data.lastDeviceId"), R"("b")");

    // What the first device has played without knowing of that doesn't go over it.
    EXPECT_EQ(member(ask("uploadUserData", upload("a", 5, last, false)), "status_code"), "4");
    EXPECT_EQ(member(ask("getUserData", B), "data.userData.currentLevel"), "7");

    ask("facebookDisconnection", R"({"deviceId":"a"})");
    ask("uploadUserData", upload("a", 8, "0", true));
    EXPECT_EQ(member(ask("getUserData", A), "data.facebookId"), R"("")");
    EXPECT_EQ(member(ask("getUserData", B), "data.facebookId"), R"("f1")");
    EXPECT_EQ(member(ask("getUserData", B), "data.userData.currentLevel"), "7");

    server.put(R"({"document":{"name":"initialInventory","version":2}})"); // without its coins it can't be read
    EXPECT_EQ(ask("createUser", R"({"deviceId":"c","fbId":""})"), R"({"status_code":0})");
    EXPECT_TRUE(server.faults.empty());
}

TEST_F(ServerTest, RunsGroups) {
    server.put(R"({"device":"a","profile":{"name":"Ann","currentLevel":3}})");
    server.put(R"({"device":"b","profile":{"name":"Bob","currentLevel":2}})");
    const std::string A = R"({"deviceId":"a"})", A1 = R"({"deviceId":"a","groupId":1})", B1 = R"({"deviceId":"b","groupId":1})";
    const std::string founded = R"({"deviceId":"a","groupName":"Lamps","description":null,"icon":2,"isOpen":true,"minLevel":2)";
    const std::string quest = R"({"deviceId":"a","questId":1,"groupId":1)";
    const std::string inbox = R"({"deviceId":"a","timestamp":0,"appVersion":"1"})";
    using Members = std::vector<std::pair<std::string, std::string>>; // expected ones of the data
    const struct {
        std::string command, data;
        StatusCode status;
        Members members = {};
    } steps[] = {
        {"createGroup", founded + "}", SUCCESS, {{"groupId", "1"}}},
        {"createGroup", founded + "}", USER_IS_ALREADY_A_MEMBER_OF_THE_GROUP},
        {"getUserGroup", R"({"deviceId":"b"})", GROUP_NOT_FOUND},
        {"getUserGroup",
         A,
         SUCCESS,
         {{"groupName", R"("Lamps")"},
          {"adminDeviceId", R"("a")"},
          {"members.0.name", R"("Ann")"},
          {"isQuestActive", "true"},
          {"activeQuestId", "1"},
          {"readyToClaimReward", "false"},
          {"timeToNextQuest", "960"}}},
        {"getGroupInfo", R"({"groupId":1})", SUCCESS, {{"minLevel", "2"}, {"isOpen", "true"}, {"icon", "2"}}},
        {"getGroupInfo", R"({"groupId":2})", GROUP_NOT_FOUND},
        {"findGroups", R"({"groupName":"Lamps"})", SUCCESS, {{"groups.0.membersCount", "1"}, {"groups.1", "none"}}},
        {"findGroups", R"({"groupName":"Moths"})", SUCCESS, {{"groups", "[]"}}},
        {"joinGroup", B1, SUCCESS},
        {"joinGroup", B1, USER_IS_ALREADY_A_MEMBER_OF_THE_GROUP},
        {"joinGroup", R"({"deviceId":"beginner","groupId":1})", PERMISSION_DENIED},
        {"updateGroup", "{\"deviceId\":\"b\"" + founded.substr(15) + R"(,"groupId":1})", PERMISSION_DENIED},
        {"updateGroup", founded + R"(,"groupId":1})", SUCCESS},

        {"claimQuestReward", quest + "}", REWARD_IS_NOT_AVAILABLE},
        {"groupQuestUpdate", quest + R"(,"levelsCompleted":5})", SUCCESS, {{"", "{}"}}},
        {"getUserGroup", A, SUCCESS, {{"readyToClaimReward", "true"}, {"members.0.questProgression", "5"}}},
        {"claimQuestReward", quest + "}", SUCCESS, {{"rewardId", "20"}}},
        {"getUserGroup", A, SUCCESS, {{"members.0.rewardReceived", "true"}, {"members.1.rewardReceived", "false"}}},
        {"claimQuestReward", quest + "}", SUCCESS, {{"rewardId", "20"}}}, // the first answer may have been lost
        {"claimQuestReward", R"({"deviceId":"a","questId":0,"groupId":1})", REWARD_IS_NOT_AVAILABLE},

        {"sendLives", R"({"from":"b","to":"a","groupId":1})", LIVES_CAN_NOT_BE_SENT},
        {"askForLives", A1, SUCCESS, {{"cooldown", "120"}}},
        {"askForLives", A1, LIVES_ALREADY_ASKED},
        {"sendLives", R"({"from":"b","to":"a","groupId":1})", SUCCESS, {{"cooldown", "0"}, {"lives", "4"}}},
        {"sendLives", R"({"from":"b","to":"a","groupId":1})", LIVES_CAN_NOT_BE_SENT},
        {"getUserInbox",
         inbox,
         SUCCESS,
         {{"messages.0.type", "3"},
          {"messages.0.status", "1"},
          {"messages.0.content", R"({"from":"b","name":"Bob","groupId":1})"},
          {"messages.1", "none"}}},
        {"setUserInboxStatus", R"({"deviceId":"a","items":[{"id":"1","status":3}]})", SUCCESS},
        {"getUserInbox", inbox, SUCCESS, {{"messages.0.status", "3"}}},

        {"kickGroupMember", A1, PERMISSION_DENIED},
        {"leaveGroup", A1, SUCCESS},
        {"getUserGroup", R"({"deviceId":"b"})", SUCCESS, {{"adminDeviceId", R"("b")"}}},
        {"joinGroup", A1, SUCCESS},
        {"kickGroupMember", A1, SUCCESS},
        {"leaveGroup", B1, SUCCESS},
        {"getGroupInfo", R"({"groupId":1})", GROUP_NOT_FOUND},
    };
    for (const auto& [command, data, status, members] : steps) {
        const std::string reply = ask(command, data);
        EXPECT_EQ(member(reply, "status_code"), std::to_string(static_cast<int>(status))) << command << data;
        for (const auto& [path, value] : members)
            EXPECT_EQ(member(reply, path.empty() ? "data" : "data." + path), value) << command << data << path;
    }
    EXPECT_EQ(server.faults, std::vector<std::string>{});
}

TEST_F(ServerTest, QuestsAndLivesGoByTheClock) {
    server.put(R"({"settings":{"maxLivesToSend":1,"sendLivesCooldown":100,"questDuration":600,"questPause":60}})");
    server.put(R"({"group":{"groupName":"Lamps","members":["a","b","c"]}})");
    const auto group = [&](const char* path) {
        return member(ask("getUserGroup", R"({"deviceId":"b"})"), std::string("data.") + path);
    };
    const auto win = [&](int quest) {
        ask("groupQuestUpdate", concat(R"({"deviceId":"b","questId":)", quest, R"(,"groupId":1,"levelsCompleted":5})"));
    };
    for (const char* device : {"a", "c"}) ask("askForLives", concat(R"({"deviceId":")", device, R"(","groupId":1})"));
    EXPECT_EQ(group("sendLivesCooldown"), "0");
    EXPECT_EQ(member(ask("sendLives", R"({"from":"b","to":"a","groupId":1})"), "data.cooldown"), "100");
    EXPECT_EQ(member(ask("sendLives", R"({"from":"b","to":"c","groupId":1})"), "status_code"), "18");
    server.pass(40);
    EXPECT_EQ(group("sendLivesCooldown"), "60");
    server.pass(60);
    EXPECT_EQ(group("members.1.livesSent") + group("members.1.totalLivesSent"), "01");
    EXPECT_EQ(member(ask("sendLives", R"({"from":"b","to":"c","groupId":1})"), "status_code"), "0");

    win(1);
    server.pass(510);
    EXPECT_EQ(group("isQuestActive") + group("questCooldown") + group("timeToNextQuest"), "false050");
    EXPECT_EQ(group("readyToClaimReward"), "true") << "until the next quest";
    server.pass(50);
    win(1);
    EXPECT_EQ(group("activeQuestId") + group("questProgression") + group("members.1.questProgression"), "200");
    EXPECT_EQ(group("isQuestActive") + group("timeToNextQuest"), "true660");
}

TEST_F(ServerTest, CollectsWhatIsReportedOfPlay) {
    const auto upload = [&](const std::string& events) {
        return post("uploadEvents", concat(R"({"t":1700000000,"s":")", hex(md5(concat(1'700'000'000, Env::SIGN_SALT))),
                                           R"(","events":)", events, R"(,"deviceInfo":{"deviceId":"a","countryCode":"DE",)",
                                           R"("deviceType":"Desktop","osVersion":"1","platform":"Android"}})"));
    };
    EXPECT_EQ(upload(R"([{"type":1,"guid":"x"}])").body, R"({"status":"success","unknownDevice":true,"playerId":1})");
    EXPECT_EQ(upload(R"([{"type":1,"guid":"x"},{"type":6,"guid":"y"}])").body,
              R"({"status":"success","unknownDevice":false,"playerId":1})");
    EXPECT_EQ(server.world.tracks.events.size(), 2u);
    EXPECT_EQ(upload("[]").status, 400);
    EXPECT_EQ(upload(R"([{"type":1}])").status, 400);
}

TEST_F(ServerTest, HandsOutWhatIsNewer) {
    server.put(R"({"document":{"name":"shop","version":4,"more":[1]}})");
    server.put(R"({"document":{"name":"economy","version":2}})");
    EXPECT_EQ(ask("getConfigs", R"({"configs":[{"name":"shop","version":3},{"name":"economy","version":2}]})"),
              R"({"status_code":0,"data":{"configs":[{"name":"shop","version":4,"more":[1]}]}})");

    for (int level = 1; level <= 5; ++level)
        server.put(
            concat(R"({"level":{"level":)", level, R"(,"version":1,"timestamp":)", level == 2 ? 500 : 100, R"(,"data":{}}})"));
    const auto levels = [&](int page, int held, int last) {
        const std::string reply = ask("getLevels", concat(R"({"timestamp":100,"page":)", page, R"(,"limit":2,"level":)", held,
                                                          R"(,"maxLevel":)", last, '}'));
        std::string numbers = member(reply, "data.count") + ":";
        const JsonDocument document(reply);
        const JsonValue rows = document.root().find("data")->find("rows").value();
        for (const JsonValue& row : rows) numbers += " " + std::string(row.find("level")->text());
        return numbers;
    };
    EXPECT_EQ(levels(1, 3, 5), "3: 2 4");
    EXPECT_EQ(levels(2, 3, 5), "3: 5");
    EXPECT_EQ(levels(1, 3, 4), "2: 2 4");
    EXPECT_EQ(levels(1, 5, 1), "0:");

    server.put(R"({"offer":"weeklyOffer","available":true,"expirationTime":60})");
    server.pass(50);
    EXPECT_EQ(ask("getStarterPack", R"({"deviceId":"a"})"), R"({"status_code":0,"data":{"available":false,"expirationTime":0}})");
    EXPECT_EQ(ask("getWeeklyOffer", R"({"deviceId":"a"})"), R"({"status_code":0,"data":{"available":true,"expirationTime":10}})");
    server.pass(10);
    EXPECT_EQ(member(ask("getWeeklyOffer", R"({"deviceId":"a"})"), "data.available"), "false");
}

TEST_F(ServerTest, RefusesWhatIsNotAsItHasToBe) {
    const std::string right = sign(R"({"deviceId":"a","appVersion":"1"})");
    EXPECT_EQ(post("getUserData", right).status, 200);
    const std::string wrong[] = {
        "",
        "{}",
        sign(R"({"deviceId":"a"})"),
        sign(R"({"appVersion":"1","deviceId":"a"})"),
        sign(R"({"deviceId":"a","appVersion":1})"),
        sign(R"({"deviceId":"a","appVersion":"1","more":0})"),
        R"({"t":1700000000,)" + right.substr(1, right.rfind(',') - 1) + "}",
        right.substr(0, right.size() - 2) + "1}", // another second
    };
    for (const std::string& body : wrong) EXPECT_EQ(post("getUserData", body).status, 400) << body;
    EXPECT_EQ(server.faults.size(), std::size(wrong));
    EXPECT_EQ(post("uploadUserData", sign(R"({"deviceId":"a","facebookId":"","userData":null,"timestamp":0,"forceUpdate":true})"))
                  .status,
              400);
    EXPECT_EQ(post("getNothing", right).status, 404);
}

TEST_F(ServerTest, AnswersAsItIsTold) {
    const auto tell = [&](const char* what, const std::string& body) { return post(std::string("test/") + what, body).status; };
    const auto get = [&] { return post("getStarterPack", sign(R"({"deviceId":"a"})")); };
    const std::string usual = get().body;

    EXPECT_EQ(tell("answer", R"({"command":"getStarterPack","times":1,"status_code":6})"), 200);
    EXPECT_EQ(tell("answer", R"({"command":"getStarterPack","times":1,"http":500})"), 200);
    EXPECT_EQ(tell("answer", R"({"command":"getStarterPack","times":1,"body":"<html>","type":"text/html"})"), 200);
    EXPECT_EQ(tell("answer", R"({"command":"getStarterPack","times":1,"type":""})"), 200);
    EXPECT_EQ(tell("answer", R"({"command":"getStarterPack","times":1,"gzip":"packed"})"), 200);
    EXPECT_EQ(tell("answer", R"({"command":"getStarterPack","times":1,"gzip":"broken"})"), 200);
    EXPECT_EQ(tell("answer", R"({"command":"getStarterPack","times":1,"close":true})"), 200);
    EXPECT_EQ(member(get().body, "status_code"), "6");
    EXPECT_EQ(get().status, 500);
    const HttpReply page = get(), untyped = get(), packed = get(), broken = get(), closed = get();
    EXPECT_EQ(page.body + *page.contentType, "<html>text/html");
    EXPECT_EQ(untyped.contentType, std::nullopt);
    EXPECT_EQ(packed.contentType, "application/gzip");
    EXPECT_EQ(gunzip(packed.body), usual);
    EXPECT_EQ(gunzip(broken.body), std::nullopt);
    EXPECT_EQ(closed.status, 0);
    EXPECT_EQ(get().body, usual);

    // What is refused changes nothing; what is held has happened.
    const std::string create = sign(R"({"deviceId":"a","fbId":""})"), ask = sign(R"({"deviceId":"a","appVersion":""})");
    server.answer({.command = "createUser", .status_code = StatusCode::SERVICE_UNAVAILABLE});
    post("createUser", create), post("createUser", create);
    EXPECT_EQ(member(post("getUserData", ask).body, "status_code"), "1");
    server.answer({.command = "createUser", .hold = true});
    std::vector<std::string> late;
    server.receive({"POST", "/createUser", create}, [&](HttpReply reply) { late.push_back(reply.body); });
    EXPECT_EQ(member(post("getUserData", ask).body, "status_code"), "0");
    EXPECT_TRUE(late.empty());
    EXPECT_EQ(tell("release", R"({"command":"createUser"})"), 200);
    EXPECT_EQ(late, std::vector<std::string>{R"({"status_code":0})"});

    EXPECT_EQ(tell("put", R"({"device":"a","profile":{"currentLevel":9},"lastDeviceId":"d2"})"), 200);
    EXPECT_EQ(tell("put", R"({"settings":{"appllicationUpdate":true,"releaseNotes":{"1.2.0":"New"}}})"), 200);
    const std::string data = post("getUserData", ask).body;
    EXPECT_EQ(member(data, "data.userData.currentLevel") + member(data, "data.lastDeviceId"), R"(9"d2")");
    EXPECT_EQ(member(data, "data.appllicationUpdate") + member(data, "data.releaseNotes"), R"(true{"1.2.0":"New"})");
    EXPECT_EQ(tell("put", "{}"), 400);
    EXPECT_EQ(tell("answer", R"({"command":"getNothing"})"), 404);

    EXPECT_EQ(tell("clock", R"({"add":3600})"), 200);
    get();
    const std::string requests = post("test/requests", "").body;
    EXPECT_TRUE(requests.ends_with(R"({"command":"getStarterPack","data":{"deviceId":"a"},"time":1700003600}])")) << requests;
}

TEST(PlayedServerTest, AnswersInTheNextFrameButForWhatItHolds) {
    struct Player : Tracked {};
    HeadlessApp app;
    app.setCalendar(638'000'000'000'000'000);
    PlayedServer server(app.http);
    std::vector<std::string> came;
    const auto ask = [&](Player& owner) {
        app.http.send(owner, {"GET", "http://127.0.0.1/json", "", ""}, [&](HttpReply reply) { came.push_back(reply.body); });
    };
    Player here;
    auto gone = std::make_unique<Player>();
    server.answer({.command = "json", .times = 1, .hold = true});
    ask(*gone), ask(here), ask(here);
    app.run(1, 0.1f);
    EXPECT_EQ(came.size(), 2u);
    gone.reset();
    server.release();
    app.run(1, 0.1f);
    EXPECT_EQ(came.size(), 2u);
    EXPECT_EQ(server.requests.size(), 3u);
    EXPECT_EQ(server.requests[0].time, 1'664'403'200);
}
