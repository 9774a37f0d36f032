// Players' groups, their quests and the inbox, played in the lobby against the game's own server.
#include "core/build_settings.h"
#include "core/config_provider.h"
#include "core/server_services.h"
#include "core/status_code.h"
#include "engine/audio.h"
#include "engine/binary.h"
#include "engine/sound.h"
#include "engine/text.h"
#include "engine/widgets.h"
#include "finger.h"
#include "groups/group_popups.h"
#include "played_server.h"
#include "started_game.h"
#include "ui/binding/data_bind_context.h"
#include "ui/popups/show_rewards_popup.h"
#include "ui/popups/small_popups.h"

namespace {

using ClientServerAPICodes::StatusCode;

constexpr std::int64_t TICKS_OF_2023 = 621'355'968'000'000'000 + 1'700'000'000 * 10'000'000ll;

class GroupsTest : public StartedGame {
protected:
    GroupsTest() {
        app.device.id = "d1", app.device.appVersion = "1.2.3";
        app.setCalendar(TICKS_OF_2023);
    }
    void SetUp() override {
        StartedGame::SetUp();
        player().name = "Ann";
        app.preferences.set("FirstEnterToGroup", 1);
        enterLobby();
    }

    void enterLobby() { enter("TransitionScene", .2f); }
    void press(std::string_view key) {
        service<IModel>().getRootContext().runCommmand(key);
        wait(.4f);
    }

    static std::shared_ptr<DataContext> node(std::string_view path) {
        return service<IModel>().getRootContext().getContext<DataContext>(path);
    }
    static std::string shown(std::string_view path) { return textOf((*node(path))[lastKey(path)]); }
    static void type(std::string_view path, std::string text) { node(path)->set(lastKey(path), std::move(text)); }
    // Of every row of a list: "Ann Bob Cid "
    static std::string column(std::string_view list, std::string_view key) {
        std::string all;
        for (const auto& row : *service<IModel>().getRootContext().getContext<ObservableList>(list))
            all += textOf((*row)[key]) + ' ';
        return all;
    }
    void pressInRow(std::string_view list, int row, std::string_view key) {
        const auto item = service<IModel>().getRootContext().getContext<ObservableList>(list)->at(row);
        item->getCommandByName(key)->execute({});
        wait(.4f);
    }
    template <class T> static bool isShown() {
        for (const Object* top : scene::tops())
            if (T* found = top->find<T>()) return found->isOpen();
        return false;
    }

    // What another player's game does.
    std::string neighbour(const std::string& command, const std::string& data) {
        const std::int64_t now = engine().clock.unixTime();
        std::string reply;
        server.receive(
            {"POST", "http://127.0.0.1:8080/" + command,
             concat(R"({"data":)", data, R"(,"s":")", hex(md5(std::to_string(now) + Env::SIGN_SALT)), R"(","t":)", now, '}')},
            [&](const HttpReply& came) { reply = came.body; });
        return reply;
    }
    void foundGroup(std::string_view device, std::string_view name) {
        neighbour("createGroup", concat(R"({"deviceId":")", device, R"(","groupName":")", name,
                                        R"(","description":null,"icon":0,"isOpen":true,"minLevel":1})"));
    }
    std::string lastRequest(std::string_view command) const {
        for (auto request = server.requests.rbegin(); request != server.requests.rend(); ++request)
            if (request->command == command) return request->data.text;
        return {};
    }
    auto countOf(std::string_view command) const {
        return std::ranges::count(server.requests, command, &ReceivedRequest::command);
    }
    // The server does what the game asks for next, but its answer never arrives.
    void loseAnswer(const std::string& command, const std::string& data) {
        neighbour(command, data);
        server.answer({.command = command, .times = 1, .close = true});
    }
    void answerUserGroup(std::string body) { server.answer({.command = "getUserGroup", .body = std::move(body)}); }

    PlayedServer server{app.http};
};

}

TEST_F(GroupsTest, AGroupIsFoundedLedAndLeft) {
    press("gotoGroups");
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "1");
    press("groupsNavigationContext.gotoCreateGroupScreen");
    type("createGroup.groupName", "Fox");
    const int before = coins();
    press("createGroup.createGroupCommand");
    EXPECT_EQ(lastRequest("createGroup"),
              R"({"deviceId":"d1","groupName":"Fox","description":null,"icon":0,"isOpen":true,"minLevel":1})");
    EXPECT_EQ(coins(), before - 500);
    EXPECT_TRUE(app.log.has("COINS_SPENT"));
    const std::string paid = concat(R"("freeCoins":)", before - 500);
    EXPECT_NE(lastRequest("uploadUserData").find(paid), std::string::npos) << "the server has the group, and must know its price";
    EXPECT_NE(app.files.contents["/data/Player.json"].find(paid), std::string::npos);
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "0");
    EXPECT_EQ(shown("userGroupContext.groupName"), "Fox");

    press("groupsNavigationContext.gotoEditGroupScreen");
    EXPECT_TRUE(isShown<EditGroupPopup>());
    EXPECT_EQ(shown("editGroup.groupName"), "Fox");
    type("editGroup.groupDescription", "hi");
    press("editGroup.editGroupCommand");
    EXPECT_EQ(lastRequest("updateGroup"),
              R"({"deviceId":"d1","groupName":"Fox","description":"hi","icon":0,"isOpen":true,"minLevel":1,"groupId":1})");
    EXPECT_EQ(shown("userGroupContext.groupDescription"), "hi");
    EXPECT_FALSE(isShown<EditGroupPopup>());

    neighbour("joinGroup", R"({"deviceId":"d3","groupId":1})");
    press("groupsNavigationContext.getUserGroupCommand");
    pressInRow("userGroupContext.members", 1, "kickCommand");
    EXPECT_TRUE(isShown<GroupConfirmationPopup>());
    EXPECT_EQ(shown("groupConfirmation.title"), "Remove Player");
    EXPECT_EQ(countOf("kickGroupMember"), 0);
    press("groupConfirmation.yesCommand");
    EXPECT_EQ(lastRequest("kickGroupMember"), R"({"deviceId":"d3","groupId":1})");
    EXPECT_EQ(shown("userGroupContext.membersCount"), "1");

    press("groupsNavigationContext.exitGroupCommand");
    press("groupConfirmation.yesCommand");
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "1");
    EXPECT_TRUE(server.world.groups.all().empty());
}

TEST_F(GroupsTest, AGroupWithoutALimitIsNeverFull) {
    server.answer({.command = "findGroups", .body = R"({"data":{"groups":[{"groupId":1,"membersCount":3}]}})"});
    server.answer({.command = "getGroupInfo", .body = R"({"data":{"groupId":1,"members":[{"deviceId":"d2"}]}})"});
    press("gotoGroups");
    press("searchGroup.searchGroupCommand");
    EXPECT_EQ(column("searchGroup.foundGroups", "isFull"), "False ");
    pressInRow("searchGroup.foundGroups", 0, "groupDetailsPopupCommand");
    EXPECT_EQ(shown("groupDetails.isFull"), "False");
}

TEST_F(GroupsTest, AGroupCostsCoinsOnlyOnceItExists) {
    press("gotoGroups");
    type("createGroup.groupName", "Fox");
    player().coins.setFreeCoins(499);
    press("createGroup.createGroupCommand");
    EXPECT_TRUE(isShown<GroupConfirmationPopup>());
    EXPECT_EQ(countOf("createGroup"), 0);

    player().coins.setFreeCoins(500);
    server.answer({.command = "createGroup", .times = 1, .status_code = StatusCode::SERVICE_UNAVAILABLE});
    press("createGroup.createGroupCommand");
    EXPECT_EQ(coins(), 500);
    press("createGroup.createGroupCommand");
    EXPECT_EQ(coins(), 0);
}

TEST_F(GroupsTest, AGroupIsPaidForOnceThoughTheFirstTryGotNoAnswer) {
    press("gotoGroups");
    type("createGroup.groupName", "Fox");
    const int before = coins();
    server.answer({.command = "createGroup", .times = 1, .http = 500});
    server.answer({.command = "getUserGroup", .times = 1, .status_code = StatusCode::SERVICE_UNAVAILABLE});
    press("createGroup.createGroupCommand");
    press("createGroup.createGroupCommand");
    EXPECT_EQ(shown("userGroupContext.groupName"), "Fox");
    EXPECT_EQ(coins(), before - 500);
}

TEST_F(GroupsTest, AGroupIsPaidForOnceThoughItsButtonIsPressedAgain) {
    press("gotoGroups");
    type("createGroup.groupName", "Fox");
    const int before = coins();
    server.answer({.command = "getUserGroup", .times = 1, .status_code = StatusCode::SERVICE_UNAVAILABLE}); // the page stays
    press("createGroup.createGroupCommand");
    server.answer({.command = "createGroup", .times = 1, .close = true});
    press("createGroup.createGroupCommand");
    EXPECT_EQ(shown("userGroupContext.groupName"), "Fox");
    EXPECT_EQ(coins(), before - 500);
}

TEST_F(GroupsTest, AGroupIsPaidForOnceThoughTheFirstAnswerComesLast) {
    const int before = coins();
    for (const bool isFirst : {true, false}) {
        server.answer({.command = "getUserGroup", .times = 1, .status_code = StatusCode::SERVICE_UNAVAILABLE});
        press("gotoGroups");
        type("createGroup.groupName", "Fox");
        server.answer({.command = "createGroup", .times = 1, .close = !isFirst, .hold = isFirst});
        press("createGroup.createGroupCommand");
        if (isFirst) enterLobby();
    }
    EXPECT_EQ(coins(), before - 500);
    server.release("createGroup");
    wait(.2f);
    EXPECT_EQ(coins(), before - 500);
}

TEST_F(GroupsTest, AGroupIsPaidForThoughTheLobbyWasLeftMeanwhile) {
    int left = coins();
    for (const bool isLost : {false, true}) {
        press("gotoGroups");
        type("createGroup.groupName", "Fox");
        server.answer({.command = "createGroup", .times = 1, .close = isLost, .hold = true});
        press("createGroup.createGroupCommand");
        enterLobby();
        EXPECT_EQ(shown("createGroup.groupName"), "");
        server.release("createGroup");
        wait(.2f);
        EXPECT_EQ(shown("navigation.homeScreen"), "True") << "nobody is called away from there";
        press("gotoGroups");
        EXPECT_EQ(shown("userGroupContext.groupName"), "Fox");
        EXPECT_EQ(coins(), left -= 500) << isLost;
        neighbour("leaveGroup", concat(R"({"deviceId":"d1","groupId":)", isLost ? 2 : 1, '}'));
    }
    player().coins.setFreeCoins(left = 500);
    type("createGroup.groupName", "Fox");
    server.answer({.command = "createGroup", .times = 1, .http = 500, .hold = true});
    press("createGroup.createGroupCommand");
    enterLobby();
    server.release("createGroup");
    wait(.2f);
    press("gotoGroups");
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "1");
    EXPECT_FALSE(isShown<GroupConfirmationPopup>()) << "the player has long gone on";
    EXPECT_EQ(coins(), left);
}

TEST_F(GroupsTest, AChangeThatIsAnsweredLateCallsNobodyBack) {
    foundGroup("d1", "Fox");
    press("gotoGroups");
    press("groupsNavigationContext.gotoEditGroupScreen");
    server.answer({.command = "updateGroup", .times = 1, .hold = true});
    press("editGroup.editGroupCommand");
    press("gotoHome"); // a lost connection takes the loading screen away
    server.release("updateGroup");
    wait(.2f);
    EXPECT_EQ(shown("navigation.homeScreen"), "True");
    EXPECT_FALSE(isShown<EditGroupPopup>());
}

TEST_F(GroupsTest, WhoGetsNoAnswerSeesWhatBecameOfIt) {
    press("gotoGroups");
    press("groupsNavigationContext.gotoCreateGroupScreen");
    type("createGroup.groupName", "Fox");
    const int before = coins();
    server.answer({.command = "createGroup", .times = 1, .http = 500});
    press("createGroup.createGroupCommand");
    EXPECT_EQ(shown("groupConfirmation.text"), "That didn't work.\nPlease try again later.");
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "2");
    EXPECT_EQ(coins(), before);

    loseAnswer("createGroup", R"({"deviceId":"d1","groupName":"Fox","description":null,"icon":0,"isOpen":true,"minLevel":1})");
    press("createGroup.createGroupCommand");
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "0");
    EXPECT_EQ(shown("userGroupContext.groupName"), "Fox");
    press("gotoGroups");
    EXPECT_EQ(coins(), before - 500) << "once";

    neighbour("leaveGroup", R"({"deviceId":"d1","groupId":1})");
    foundGroup("d2", "Owl");
    press("gotoGroups");
    press("searchGroup.searchGroupCommand");
    pressInRow("searchGroup.foundGroups", 0, "groupDetailsPopupCommand");
    EXPECT_TRUE(isShown<GroupSearchDetailsPopup>());
    loseAnswer("joinGroup", R"({"deviceId":"d1","groupId":2})");
    press("groupDetails.joinGroupCommand");
    EXPECT_FALSE(isShown<GroupSearchDetailsPopup>());
    EXPECT_EQ(shown("userGroupContext.groupName"), "Owl");
    EXPECT_EQ(coins(), before - 500);
}

TEST_F(GroupsTest, NeighboursHelpEachOtherWithLives) {
    foundGroup("d2", "Blue Birds");
    press("gotoGroups");
    type("searchGroup.groupNameToFind", "Blue Birds");
    press("searchGroup.searchGroupCommand");
    EXPECT_EQ(column("searchGroup.foundGroups", "groupName"), "Blue Birds ");
    pressInRow("searchGroup.foundGroups", 0, "groupDetailsPopupCommand");
    EXPECT_TRUE(isShown<GroupSearchDetailsPopup>());
    press("groupDetails.joinGroupCommand");
    EXPECT_FALSE(isShown<GroupSearchDetailsPopup>());
    EXPECT_EQ(shown("userGroupContext.groupName"), "Blue Birds");

    neighbour("askForLives", R"({"deviceId":"d2","groupId":1})");
    press("groupsNavigationContext.getUserGroupCommand");
    EXPECT_EQ(column("userGroupContext.members", "askLives"), "True False ");
    pressInRow("userGroupContext.members", 0, "sendLivesCommand");
    EXPECT_EQ(lastRequest("sendLives"), R"({"from":"d1","to":"d2","groupId":1})");
    EXPECT_EQ(column("userGroupContext.members", "wasHelped"), "True False ");
    EXPECT_EQ(shown("userGroupContext.livesCounter"), "4");

    press("userGroupContext.askLivesCommand");
    EXPECT_EQ(shown("userGroupContext.readyToAskLives"), "False");
    neighbour("sendLives", R"({"from":"d2","to":"d1","groupId":1})");
    std::string heard;
    const Listener listener =
        AudioPlayer::anyBegan.add([&](const Sound& sound) { heard += sound.file.substr(sound.file.rfind('/') + 1) + ' '; });
    press("groupsNavigationContext.getUserGroupCommand");
    EXPECT_EQ(column("userGroupContext.members", "wasHelped"), "True False ") << "the player has sent none there";
    wait(62);
    AudioPlayer::anyBegan.remove(listener);
    EXPECT_EQ(heard, "MESSAGE_ARRIVES.ogg ") << "once";
    EXPECT_EQ(shown("inbox.newMessagesCount"), "1");
    pressInRow("inbox.messages", 0, "onClaimed");
    EXPECT_EQ(shown("inbox.newMessagesCount"), "1") << "there is no room for a life";
    EXPECT_EQ(column("inbox.messages", "canTake"), "False ");

    service<ILivesManager>().removeLife();
    wait(.1f);
    EXPECT_EQ(column("inbox.messages", "canTake"), "True ");
    const auto uploads = countOf("uploadUserData");
    pressInRow("inbox.messages", 0, "onClaimed");
    EXPECT_TRUE(service<ILivesManager>().hasMaxLives());
    EXPECT_EQ(shown("inbox.messages.isEmpty"), "True");
    EXPECT_EQ(countOf("uploadUserData"), uploads + 1);
    EXPECT_NE(app.files.contents["/data/inbox.json"].find(R"("status":3)"), std::string::npos) << "a kill gives no second life";
    EXPECT_NE(app.files.contents["/data/inboxStatuses.json"].find(":3}"), std::string::npos) << "nor does a new installation";
    wait(31);
    EXPECT_EQ(server.world.inboxes.of("d1").front().status, 3);
}

TEST_F(GroupsTest, AQuickSecondTapTakesNoOtherLife) {
    for (int i = 0; i < 2; ++i)
        server.world.inboxes.send("d1", {.type = 3, .content = {R"({"from":"d2","name":"Bob","groupId":7})"}}, 0);
    for (int i = 0; i < 3; ++i) service<ILivesManager>().removeLife();
    wait(31);
    press("gotoInbox");
    wait(1);
    const Object* take = nullptr; // of the first row, into whose place the next one comes
    for (const Object* top : scene::tops())
        for (const Button* button : top->findAll<Button>())
            if (!take && button->isActive() && button->object().name() == "Take") take = &button->object();
    ASSERT_TRUE(take);
    const auto livesAfterTap = [&, place = take->position()](float pause) {
        wait(pause);
        tap(app, place);
        return service<ILivesManager>().getLives();
    };
    EXPECT_EQ(livesAfterTap(0), 3);
    EXPECT_EQ(livesAfterTap(.1f), 3);
    EXPECT_EQ(livesAfterTap(.3f), 4);
}

TEST_F(GroupsTest, WhoIsRefusedIsToldWhy) {
    neighbour("createGroup", R"({"deviceId":"d2","groupName":"Fox","description":null,"icon":0,"isOpen":true,"minLevel":20})");
    press("gotoGroups");
    press("searchGroup.searchGroupCommand");
    pressInRow("searchGroup.foundGroups", 0, "groupDetailsPopupCommand");
    server.answer({.command = "getUserGroup", .times = 1, .hold = true});
    press("groupDetails.joinGroupCommand");
    EXPECT_EQ(shown("groupConfirmation.text"), "Players can join this group from level 20 on.");
    EXPECT_TRUE(isShown<GroupConfirmationPopup>());
    EXPECT_FALSE(isShown<LoadingScreen>()) << "whoever has read it can go on";
    server.release("getUserGroup");

    server.answer({.command = "getGroupInfo", .times = 1, .body = R"({"data":{"groupId":1}})"});
    pressInRow("searchGroup.foundGroups", 0, "groupDetailsPopupCommand");
    press("groupDetails.joinGroupCommand");
    EXPECT_EQ(shown("groupConfirmation.text"), "This group takes no new players.") << "the reply would say if it were open";

    for (const char* act : {"userGroupContext.askLivesCommand", "groupsNavigationContext.exitGroupCommand"}) {
        server.world.groups.find(1)->members.push_back({"d1"});
        press("groupsNavigationContext.getUserGroupCommand");
        EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "0");
        neighbour("kickGroupMember", R"({"deviceId":"d1","groupId":1})");
        press(act);
        press("groupConfirmation.yesCommand");
        EXPECT_EQ(shown("groupConfirmation.text"), "You are no longer in this group.") << act;
        EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "1") << act;
    }
}

TEST_F(GroupsTest, AQuestIsWonTogetherAndItsGiftTakenOnce) {
    foundGroup("d2", "Fox");
    neighbour("joinGroup", R"({"deviceId":"d1","groupId":1})");
    neighbour("groupQuestUpdate", R"({"deviceId":"d2","questId":1,"groupId":1,"levelsCompleted":4})");
    press("gotoGroups");
    EXPECT_EQ(shown("userGroupContext.quest.readyToClaimReward"), "False");
    press("userGroupContext.claimQuestRewardCommand");
    EXPECT_FALSE(isShown<ShowRewardsPopup>());

    service<IQuestUpdateSender>().updateQuest(1);
    wait(.2f);
    press("groupsNavigationContext.getUserGroupCommand");
    EXPECT_EQ(column("userGroupContext.members", "progression"), "4 1 ");
    EXPECT_EQ(shown("userGroupContext.quest.readyToClaimReward"), "True");
    const std::vector<int> owned = player().countBelongings();
    app.files.contents.erase("/data/Player.json");
    server.answer({.command = "claimQuestReward", .times = 1, .hold = true});
    press("userGroupContext.claimQuestRewardCommand");
    server.answer({.command = "getUserGroup", .times = 1});
    server.answer({.command = "getUserGroup", .times = 1, .hold = true});
    press("groupsNavigationContext.getUserGroupCommand"); // the page is made anew before the answer comes
    server.release("claimQuestReward");
    wait(.4f);
    EXPECT_FALSE(isShown<LoadingScreen>()) << "a gift waits for no page";
    server.release("getUserGroup");
    wait(.4f);
    EXPECT_TRUE(app.files.contents.contains("/data/Player.json")) << "a kill takes no gift";
    EXPECT_TRUE(isShown<ShowRewardsPopup>());
    EXPECT_NE(player().countBelongings(), owned);
    EXPECT_EQ(shown("userGroupContext.quest.readyToClaimReward"), "False");
    EXPECT_EQ(shown("userGroupContext.quest.waitNextQuest"), "True");

    app.run(1000, .5f); // until the next one
    EXPECT_EQ(shown("userGroupContext.quest.questProgression"), "0");
    EXPECT_EQ(shown("userGroupContext.quest.waitNextQuest"), "False");
}

TEST_F(GroupsTest, AGiftThatOnlyANewerDocumentNamesWaitsForIt) {
    foundGroup("d1", "Fox");
    neighbour("groupQuestUpdate", R"({"deviceId":"d1","questId":1,"groupId":1,"levelsCompleted":5})");
    press("gotoGroups");
    const int before = coins();
    neighbour("claimQuestReward", R"({"deviceId":"d1","questId":1,"groupId":1})");
    server.answer({.command = "claimQuestReward", .body = R"({"status_code":0,"data":{"rewardId":77}})"});
    press("userGroupContext.claimQuestRewardCommand");
    EXPECT_EQ(shown("groupConfirmation.text"), "That didn't work.\nPlease try again later.");

    server.world.library.addDocument(R"({"name":"rewards","version":9,"rewards":[{"id":77,"freeCoins":5}]})");
    dynamic_cast<ConfigManager&>(service<IConfigProvider>()).updateConfigs();
    enterLobby();
    press("gotoGroups");
    EXPECT_EQ(coins(), before + 5);
    press("gotoGroups");
    EXPECT_EQ(coins(), before + 5) << "once";
}

TEST_F(GroupsTest, AGiftWhoseAnswerIsLostComesOnceAllTheSame) {
    const std::function<void()> NEXT[] = {[&] { press("userGroupContext.claimQuestRewardCommand"); }, // the player tries again
                                          [&] { press("gotoGroups"); },                               // or comes back later
                                          [&] { // when the next quest has begun
                                              app.run(1000, .5f);
                                              press("gotoGroups");
                                          },
                                          [&] { // after a kill
                                              const auto disk = app.files.contents;
                                              enter("Gallery");
                                              GameSession::destroyInstance();
                                              app.files.contents = disk;
                                              start();
                                              enterLobby();
                                              press("gotoGroups");
                                          }};
    int groupId = 0;
    for (const auto& next : NEXT) {
        foundGroup("d1", "Fox");
        ++groupId;
        neighbour("groupQuestUpdate", concat(R"({"deviceId":"d1","questId":1,"groupId":)", groupId, R"(,"levelsCompleted":5})"));
        press("gotoGroups");
        const std::vector<int> owned = player().countBelongings();
        loseAnswer("claimQuestReward", concat(R"({"deviceId":"d1","questId":1,"groupId":)", groupId, "}"));
        press("userGroupContext.claimQuestRewardCommand");
        EXPECT_NE(app.files.contents["/data/Player.json"].find(R"("QuestToClaim":1)"), std::string::npos) << "after a kill";
        EXPECT_EQ(shown("groupConfirmation.text"), "That didn't work.\nPlease try again later.");
        EXPECT_EQ(player().countBelongings(), owned);

        next();
        const std::vector<int> withGift = player().countBelongings();
        EXPECT_NE(withGift, owned);
        EXPECT_TRUE(isShown<ShowRewardsPopup>());
        EXPECT_EQ(app.files.contents["/data/Player.json"].find("QuestToClaim"), std::string::npos);
        press("gotoGroups");
        EXPECT_EQ(player().countBelongings(), withGift);
        EXPECT_EQ(shown("userGroupContext.quest.readyToClaimReward"), "False");
        neighbour("leaveGroup", concat(R"({"deviceId":"d1","groupId":)", groupId, "}"));
    }
}

TEST_F(GroupsTest, ThePlayersOwnPlaceInAGroup) {
    const auto group = [](int livesSent, int cooldown) {
        return concat(
            R"({"status_code":0,"data":{"groupId":7,"groupName":"Fox","adminDeviceId":"d2","maxLivesToSend":5,"maxMembers":30,
            "askLivesCooldown":0,"sendLivesCooldown":)",
            cooldown, R"(,"activeQuestId":3,"questProgression":12,"maxQuestProgression":50,
            "isQuestActive":true,"questCooldown":3725,"members":[{"name":"Old","deviceId":"d1","livesSent":)",
            livesSent, R"(},
            {"name":"Bob","deviceId":"d2","askHelp":true},{"name":"","deviceId":"d3","askHelp":true,"receivedHelp":true}]}})");
    };
    answerUserGroup(group(2, 0));
    press("gotoGroups");
    EXPECT_EQ(column("userGroupContext.members", "playerName"), "Ann Bob Player ");
    EXPECT_EQ(column("userGroupContext.members", "askLives"), "False True False ");
    EXPECT_EQ(column("userGroupContext.members", "canKick"), "False False False ");
    EXPECT_EQ(shown("userGroupContext.livesCounter"), "3");
    EXPECT_EQ(shown("userGroupContext.quest.timer"), "01:02:05");
    wait(1);
    EXPECT_EQ(shown("userGroupContext.quest.timer"), "01:02:04");

    answerUserGroup(group(5, 3600));
    press("groupsNavigationContext.getUserGroupCommand");
    EXPECT_EQ(column("userGroupContext.members", "askLives"), "False False False ");
    EXPECT_EQ(shown("userGroupContext.livesCounter"), "0");
    EXPECT_EQ(shown("userGroupContext.sendLivesCooldown"), "01:00:00");

    answerUserGroup(group(5, 0)); // may send again, as the server says
    press("groupsNavigationContext.getUserGroupCommand");
    EXPECT_EQ(shown("userGroupContext.readyToSendLives"), "True");

    answerUserGroup(group(std::numeric_limits<int>::min(), 0)); // a server may say anything
    press("groupsNavigationContext.getUserGroupCommand");
    EXPECT_EQ(shown("userGroupContext.livesCounter"), "5");
}

TEST_F(GroupsTest, NoFailedRequestLocksTheLobby) {
    foundGroup("d1", "Fox");
    foundGroup("d2", "Blue Birds");
    neighbour("joinGroup", R"({"deviceId":"d3","groupId":1})");
    press("gotoGroups");
    type("searchGroup.groupNameToFind", "Blue Birds");
    press("searchGroup.searchGroupCommand");
    pressInRow("searchGroup.foundGroups", 0, "groupDetailsPopupCommand");
    const std::pair<std::string, std::function<void()>> REQUESTS[] = {
        {"getUserGroup", [&] { press("groupsNavigationContext.getUserGroupCommand"); }},
        {"createGroup", [&] { press("createGroup.createGroupCommand"); }},
        {"updateGroup", [&] { press("editGroup.editGroupCommand"); }},
        {"findGroups", [&] { press("searchGroup.searchGroupCommand"); }},
        {"getGroupInfo", [&] { pressInRow("searchGroup.foundGroups", 0, "groupDetailsPopupCommand"); }},
        {"joinGroup", [&] { press("groupDetails.joinGroupCommand"); }},
        {"askForLives", [&] { press("userGroupContext.askLivesCommand"); }},
        {"sendLives", [&] { pressInRow("userGroupContext.members", 1, "sendLivesCommand"); }},
        {"claimQuestReward", [&] { press("userGroupContext.claimQuestRewardCommand"); }},
        {"kickGroupMember",
         [&] {
             pressInRow("userGroupContext.members", 1, "kickCommand");
             press("groupConfirmation.yesCommand");
         }},
        {"leaveGroup",
         [&] {
             press("groupsNavigationContext.exitGroupCommand");
             press("groupConfirmation.yesCommand");
         }},
    };
    const PlannedAnswer FAILURES[] = {
        {.status_code = StatusCode::SERVICE_UNAVAILABLE}, {.http = 500},  {.body = "<html>Log in</html>", .type = "text/html"},
        {.body = R"({"status_code":0,"data":[]})"},       {.body = "{}"}, {.close = true}};
    const int before = coins();
    for (const auto& [command, ask] : REQUESTS) {
        for (PlannedAnswer failure : FAILURES) {
            const auto asked = countOf(command);
            failure.command = command, failure.times = 1;
            server.answer(failure);
            ask();
            EXPECT_EQ(countOf(command), asked + 1) << command;
            EXPECT_FALSE(isShown<LoadingScreen>()) << command;
        }
    }
    app.reachability.isUp = false;
    wait(8);
    for (const auto& [command, ask] : REQUESTS) {
        ask();
        EXPECT_FALSE(isShown<LoadingScreen>()) << command;
    }
    EXPECT_EQ(coins(), before);
}

TEST_F(GroupsTest, ThePageWithoutConnectionGoesWithItsReason) {
    server.answer({.command = "getUserGroup", .times = 1, .status_code = StatusCode::SERVICE_UNAVAILABLE});
    press("gotoGroups");
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "3") << "better than an empty page";
    press("groupsNavigationContext.getUserGroupCommand");
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "1");

    app.reachability.isUp = false;
    wait(8);
    press("gotoGroups");
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "3");
    app.reachability.isUp = true;
    wait(8);
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "1");

    app.reachability.isUp = false;
    wait(8);
    press("groupsNavigationContext.gotoCreateGroupScreen");
    const auto asked = countOf("getUserGroup");
    app.reachability.isUp = true;
    wait(8);
    EXPECT_EQ(countOf("getUserGroup"), asked) << "the player has gone on";

    server.answer({.command = "getUserGroup", .times = 1, .status_code = StatusCode::SERVICE_UNAVAILABLE});
    press("groupsNavigationContext.getUserGroupCommand");
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "2");
}

TEST_F(GroupsTest, WhileTheServerRefusesThePageStaysAsItWas) {
    foundGroup("d1", "Fox");
    press("gotoGroups");
    for (int visit = 0; visit < 3; ++visit) {
        enter("Gallery");
        enterLobby(); // its page is a new one
        server.answer({.command = "getUserGroup", .times = 1, .status_code = StatusCode::SERVICE_UNAVAILABLE});
        press("gotoGroups");
        EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "0") << "an empty one has no way on";
    }
    press("groupsNavigationContext.exitGroupCommand");
    press("groupConfirmation.yesCommand");
    EXPECT_TRUE(server.world.groups.all().empty());
}

TEST_F(GroupsTest, WhatALostConnectionTookAlongFailsUnseen) {
    const auto loseAnswerTo = [&](const char* command, std::string_view key) {
        server.answer({.command = command, .times = 1, .http = 500, .hold = true});
        press(key);
        EXPECT_TRUE(isShown<LoadingScreen>());
        app.reachability.isUp = false;
        wait(9);
        EXPECT_FALSE(isShown<LoadingScreen>());
        app.reachability.isUp = true;
        wait(9);
    };
    constexpr float UNTIL_IT_FAILS = 60;
    loseAnswerTo("getUserGroup", "gotoGroups");
    wait(UNTIL_IT_FAILS);
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "1");

    type("createGroup.groupName", "Fox");
    const int before = coins();
    loseAnswerTo("createGroup", "createGroup.createGroupCommand");
    press("createGroup.createGroupCommand");
    wait(UNTIL_IT_FAILS);
    EXPECT_EQ(coins(), before - 500) << "there is one group";

    neighbour("groupQuestUpdate", R"({"deviceId":"d1","questId":1,"groupId":1,"levelsCompleted":5})");
    loseAnswerTo("claimQuestReward", "userGroupContext.claimQuestRewardCommand");
    press("userGroupContext.claimQuestRewardCommand");
    wait(UNTIL_IT_FAILS);
    EXPECT_TRUE(isShown<ShowRewardsPopup>() && !isShown<GroupConfirmationPopup>());

    press("groupsNavigationContext.exitGroupCommand");
    loseAnswerTo("leaveGroup", "groupConfirmation.yesCommand");
    wait(UNTIL_IT_FAILS);
    EXPECT_EQ(shown("groupsNavigationContext.screenIndex"), "0");
}

TEST_F(GroupsTest, NobodyWaitsForAGroupBehindAnotherTab) {
    press("gotoGroups");
    press("gotoHome");
    server.answer({.command = "getUserGroup", .hold = true});
    const auto asked = countOf("getUserGroup");
    app.reachability.isUp = false;
    wait(8);
    app.reachability.isUp = true;
    wait(8);
    EXPECT_GT(countOf("getUserGroup"), asked);
    EXPECT_FALSE(isShown<LoadingScreen>());
    press("gotoGroups");
    EXPECT_TRUE(isShown<LoadingScreen>());
    server.release();
    wait(.5f);
    EXPECT_FALSE(isShown<LoadingScreen>());
}

TEST_F(GroupsTest, OnlyTheLatestAnswerTakesTheLoadingScreenAway) {
    const auto expectToWaitForGroup = [&](std::string_view key, const std::string& earlierRequest) {
        server.answer({.command = "getUserGroup", .times = 1, .hold = true});
        press(key);
        server.release(earlierRequest);
        wait(.4f);
        EXPECT_TRUE(isShown<LoadingScreen>()) << "its page isn't there yet: " << key;
        server.release("getUserGroup");
        wait(.4f);
        EXPECT_FALSE(isShown<LoadingScreen>()) << key;
    };
    press("gotoGroups");
    type("createGroup.groupName", "Fox");
    expectToWaitForGroup("createGroup.createGroupCommand", "createGroup");

    server.answer({.command = "findGroups", .times = 1, .hold = true});
    press("searchGroup.searchGroupCommand");
    enterLobby();
    expectToWaitForGroup("gotoGroups", "findGroups");
}

TEST_F(GroupsTest, ANameIsAskedForOnce) {
    app.preferences.set("FirstEnterToGroup", 0);
    press("gotoGroups");
    ASSERT_TRUE(isShown<PlayerNamePopup>());
    EXPECT_EQ(countOf("getUserGroup"), 1) << "behind it";
    type("playerNamePopup.playerName", "Zoë");
    press("playerNamePopup.confirmCommand");
    EXPECT_EQ(player().name, "Zoë");
    EXPECT_NE(lastRequest("uploadUserData").find("Zoë"), std::string::npos);
    EXPECT_NE(app.files.contents["/data/Player.json"].find("Zoë"), std::string::npos) << "a kill would bring the old one back";
    EXPECT_EQ(countOf("getUserGroup"), 2);
    GameSession::Instance()->uploadUserData();
    wait(.4f);
    EXPECT_EQ(countOf("getUserGroup"), 2) << "later uploads are no news";

    player().name = ""; // as of somebody who wanted none
    enterLobby();
    press("gotoGroups");
    EXPECT_FALSE(isShown<PlayerNamePopup>());
}

TEST_F(GroupsTest, WonLevelsWaitForTheServersYes) {
    auto& quest = service<IQuestUpdateSender>();
    const auto sent = [&] {
        wait(.2f);
        return lastRequest("groupQuestUpdate");
    };
    quest.updateQuest(1);
    EXPECT_EQ(sent(), "") << "there is no group";
    quest.setCurrentQuestInfo(7, 3);
    app.reachability.isUp = false;
    wait(8);
    quest.updateQuest(1);
    EXPECT_EQ(sent(), "");
    app.reachability.isUp = true;
    server.answer({.command = "groupQuestUpdate", .times = 1, .http = 500});
    wait(8);
    EXPECT_EQ(sent(), R"({"deviceId":"d1","questId":3,"groupId":7,"levelsCompleted":1})");

    // The answer to the first update says nothing of the second one.
    const std::string yes = R"({"status_code":0,"data":{}})";
    server.answer({.command = "groupQuestUpdate", .times = 1, .body = yes, .hold = true});
    server.answer({.command = "groupQuestUpdate", .times = 1, .http = 500});
    quest.updateQuest(1);
    wait(.2f);
    quest.updateQuest(1);
    wait(.2f);
    server.release("groupQuestUpdate");
    wait(.2f);
    server.answer({.command = "groupQuestUpdate", .body = yes});
    quest.updateQuest(0);
    EXPECT_NE(sent().find(R"("levelsCompleted":1})"), std::string::npos);
    quest.updateQuest(1);
    EXPECT_NE(sent().find(R"("levelsCompleted":1})"), std::string::npos) << "all are confirmed";

    server.answer({.command = "groupQuestUpdate", .times = 1, .http = 500});
    quest.updateQuest(INT32_MAX); // as a damaged file may say
    wait(.2f);
    quest.updateQuest(1);
    EXPECT_NE(sent().find(R"("levelsCompleted":1000000})"), std::string::npos);
    quest.setCurrentQuestInfo(0, 0);
    const auto updates = countOf("groupQuestUpdate");
    quest.updateQuest(1);
    wait(.2f);
    EXPECT_EQ(countOf("groupQuestUpdate"), updates);
}

TEST_F(GroupsTest, MessagesAreMergedAndKeepWhatThePlayerDid) {
    server.answer({.command = "getUserInbox", .times = 1, .body = R"({"status_code":0,"data":{"messages":[
        {"type":1,"id":"m1","status":1,"timestamp":12,"sourceTimestamp":5,"content":{"text":"One","from":"Team"}},
        {"type":"1","id":"m2","status":1,"timestamp":40,"sourceTimestamp":9,"content":{"text":"Two","from":"Team"}},
        {"type":3,"id":"g1","status":1,"timestamp":7,"sourceTimestamp":7,"content":{"from":"d2","name":"Bob","groupId":7}},
        {"type":2,"id":"x","content":{}}, {"type":1,"content":{"text":"Nobody's"}}, {"type":1,"id":"y"}]}})"});
    wait(31);
    EXPECT_EQ(column("inbox.messages", "address"), "Team Bob Team ");
    EXPECT_EQ(shown("inbox.newMessagesCount"), "3");
    EXPECT_TRUE(app.log.has("unknown inbox message with type : 2"));

    pressInRow("inbox.messages", 2, "onItemClick");
    EXPECT_TRUE(isShown<MessagePopup>());
    EXPECT_EQ(shown("inbox.newMessagesCount"), "2");
    const Text* letter = nullptr;
    for (const Object* top : scene::tops())
        if (const auto* popup = top->find<MessagePopup>())
            for (const Text* text : popup->object().findAll<Text>())
                if (text->text == "One") letter = text;
    ASSERT_TRUE(letter);

    server.answer({.command = "getUserInbox", .times = 1, .body = R"({"status_code":0,"data":{"messages":[
        {"type":1,"id":"m1","status":1,"timestamp":50,"sourceTimestamp":5,"content":{"text":"One, mended","from":"Team"}}]}})"});
    wait(30);
    EXPECT_EQ(lastRequest("setUserInboxStatus"), R"({"deviceId":"d1","items":[{"id":"m1","status":2}]})");
    EXPECT_EQ(lastRequest("getUserInbox"), R"({"deviceId":"d1","timestamp":40,"appVersion":"1.2.3"})");
    EXPECT_EQ(letter->text, "One") << "a letter that is being read stays";
    EXPECT_EQ(column("inbox.messages", "messageRead"), "False  True ");
    EXPECT_EQ(column("inbox.messages", "message"), "Two  One, mended ");

    const auto told = countOf("setUserInboxStatus");
    wait(30);
    EXPECT_EQ(countOf("setUserInboxStatus"), told + 1) << "all of a run's changes each time";
    pressInRow("inbox.messages", 0, "onItemDelete");
    EXPECT_EQ(column("inbox.messages", "askForDelete"), "True  False ");
    pressInRow("inbox.messages", 0, "onItemDeleteConfirm");
    EXPECT_EQ(column("inbox.messages", "address"), "Bob Team ");
}

TEST_F(GroupsTest, WhatTheServerHasNotHeardOfIsKeptForTheNextRun) {
    for (const std::string text : {"One", "Two"})
        server.world.inboxes.send("d1", {.content = {concat(R"({"text":")", text, R"(","from":"Team"})")}}, 0);
    const auto kept = [&] {
        app.pause(true);
        app.pause(false);
        return app.files.contents["/data/inboxStatuses.json"];
    };
    wait(31);
    pressInRow("inbox.messages", 1, "onItemClick");
    server.answer({.command = "setUserInboxStatus", .times = 1, .body = R"({"status_code":0,"data":{}})", .hold = true});
    wait(30);
    pressInRow("inbox.messages", 0, "onItemClick");
    server.release("setUserInboxStatus");
    wait(.2f);
    const std::string both = R"({"InboxStatuses":{"1":2,"2":2}})";
    EXPECT_EQ(kept(), both) << "the second one was opened before the answer came";

    server.answer({.command = "setUserInboxStatus", .times = 1, .status_code = StatusCode::SERVICE_UNAVAILABLE});
    wait(30);
    EXPECT_EQ(kept(), both);
    wait(30);
    EXPECT_EQ(kept(), "{}");
}

TEST(Inbox, SurvivesARestartAndADamagedFile) {
    const std::string letter =
        R"([{"type":1,"id":"m1","status":2,"timestamp":12,"sourceTimestamp":5,"content":{"text":"One","from":"Team"}}])";
    for (const auto& [file, rows] : {std::pair(letter, 1), {letter.substr(0, 30), 0}}) {
        HeadlessApp app; // offline
        app.files.contents["/data/inbox.json"] = file;
        registerGame();
        GameSession::createInstance();
        app.run(1, FRAME);
        EXPECT_EQ(service<IModel>().getRootContext().getContext<ObservableList>("inbox.messages")->Count(), rows);
        GameSession::destroyInstance();
        EXPECT_EQ(app.files.contents["/data/inbox.json"], rows ? letter : "[]");
        EXPECT_EQ(std::ranges::count_if(app.files.contents,
                                        [](const auto& kept) { return kept.first.starts_with("/data/inbox.json.damaged"); }),
                  1 - rows);
    }
}
