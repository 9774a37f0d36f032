// The screen around the board: how a level opens, its panels, goals, cheers and sounds.
#include "board/engine/level_controller.h"
#include "board/model/board_text.h"
#include "board/model/level_model.h"
#include "board/model/targets.h"
#include "core/sound_manager.h"
#include "engine/headless.h"
#include "engine/templates.h"
#include "finger.h"
#include "level_services.h"
#include "ui/binding/data_bind_context.h"
#include "ui/level/combo_message.h"
#include "ui/level/game_ui_manager.h"
#include "ui/level/goal_sound_player.h"
#include "ui/level/settings_panel.h"
#include "ui/level/show_targets_popup.h"
#include "ui/level/side_panels.h"
#include "ui/popups/start_level_target.h"
#include "ui/tutorials/tutorial_manager.h"

#include <gtest/gtest.h>

namespace {

constexpr int COLLECT = 1, REMOVE = 2, RED_GEMS = 1, ICE = 3, CHAINS = 1, WOOD_BOXES = 5, WALLPAPER = 7, STATUES = 10;
constexpr float LEVEL_OPENED = 3.7f; // seconds, the panels included

constexpr std::string_view BOARD = R"(
    r y b g y
    y r r b g
    r g y y b
    b y g r r)",
                           BOARD_WITHOUT_A_MOVE = R"(
    r y b g m r
    b g m r y b
    m r y b g m
    y b g m r y)";

std::shared_ptr<LevelVO> levelWith(std::vector<RawTarget> targets, std::string_view board) {
    auto level = std::make_shared<LevelVO>(readLevelText(board));
    level->levelTargets = std::move(targets);
    return level;
}

class LevelScreen : public testing::Test {
protected:
    explicit LevelScreen(std::vector<RawTarget> targets = {{COLLECT, RED_GEMS, 10}, {COLLECT, 3, 8}},
                         std::string_view board = BOARD)
        : services(levelWith(std::move(targets), board)) {
        session.serviceLocator->registerService<IModel>(&session.object().add<GameModel>());
        session.areConfigsReady = services.server.isAuthProcessComplete = true;
        TutorialManager::enableTutorial = false;
        scene::load("GameScene");
        app.step(FRAME);
    }
    bool isLevelThere() const { return session.serviceLocator->hasService<ILevelController>(); }
    template <class T> T& part() const { // of the screen, shown or not
        for (const Object* top : scene::tops())
            if (T* found = top->find<T>()) return *found;
        throw std::logic_error("the screen lacks a part");
    }
    template <class T> bool isShown() const { return part<T>().object().isActive(); }
    std::string goal(int index) const {
        const LeftPanelTarget& goal = *part<GameUI_Targets>().targetsView.at(static_cast<std::size_t>(index));
        if (!goal.object().isActiveItself()) return "none";
        return goal.completeCheckmark->object().isActiveItself() ? "done" + goal.label->text : goal.label->text;
    }

    static constexpr float FRAME = 1 / 30.f;
    HeadlessApp app;
    LevelServices services;
    GameSession& session = *GameSession::Instance();
};

}

TEST_F(LevelScreen, WaitsForThePlayersData) {
    session.areConfigsReady = services.server.isAuthProcessComplete = false;
    scene::load("GameScene");
    for (bool* flag : {&session.areConfigsReady, &services.server.isAuthProcessComplete}) {
        app.run(1, FRAME);
        EXPECT_FALSE(isLevelThere());
        *flag = true;
    }
    app.run(.1f, FRAME);
    EXPECT_TRUE(isLevelThere());
    EXPECT_EQ(services.tracking.count(Tracking::LEVEL_LOAD), 1);
}

TEST_F(LevelScreen, ShowsTheGoalsThenTheBoardWithItsPanels) {
    app.run(.9f, FRAME);
    EXPECT_FALSE(isShown<ShowTargetsPopup>());
    app.run(.3f, FRAME);
    ASSERT_TRUE(isShown<ShowTargetsPopup>());
    const auto& popup = part<ShowTargetsPopup>();
    EXPECT_EQ(popup.target1->name->text + popup.target1->count->text, "Collect10");
    EXPECT_EQ(popup.target2->name->text + popup.target2->count->text, "Collect8");
    EXPECT_FALSE(isShown<LeftPanel>());

    app.run(LEVEL_OPENED, FRAME);
    EXPECT_FALSE(isShown<ShowTargetsPopup>());
    EXPECT_TRUE(isShown<LeftPanel>() && isShown<RightPanel>());
    const auto& panel = part<LeftPanel>();
    EXPECT_EQ(panel.levelLabel->text, "Level 1");
    EXPECT_EQ(panel.movesLabel->text, "30");
    EXPECT_EQ(goal(0), "10");
    EXPECT_EQ(goal(1), "8");
}

TEST_F(LevelScreen, FollowsMovesAndGoals) {
    app.run(LEVEL_OPENED, FRAME);
    ILevelController& level = service<ILevelController>();
    const std::string& moves = part<LeftPanel>().movesLabel->text;
    level.onValuesChange("ChangeCountMoves", 29);
    level.onValuesChange("ChangeLevelVersion", 7);
    level.onValuesChange("ChangeScore", 7);
    EXPECT_EQ(moves, "29");
    EXPECT_EQ(part<LeftPanel>().levelLabel->text, "Level 1");
    level.onValuesChange("ChangeCountMoves", 34);
    app.run(1, FRAME);
    EXPECT_EQ(moves, "34") << "counted up";

    for (int i = 0; i < 7; ++i) level.targetFlyEnded(1, "entity_13");
    EXPECT_EQ(goal(1), "1");
    level.targetFlyEnded(1, "entity_13");
    EXPECT_EQ(goal(1), "done");
    level.targetFlyEnded(1, "entity_13");
    EXPECT_EQ(goal(1), "done");
    EXPECT_EQ(goal(0), "10");
    level.targetFlyEnded(2, "entity_13");
    EXPECT_TRUE(app.log.has("There is no place for target 2"));
}

TEST_F(LevelScreen, AGoalCountsDownWhenItsPiecesArrive) {
    app.run(LEVEL_OPENED, FRAME);
    ILevelController& level = service<ILevelController>();
    level.cellTouchHandler(*level.levelModel().getCell(2, 2), {0, -1}); // no match: nothing counts
    app.run(2, FRAME);
    EXPECT_EQ(goal(0), "10");
    level.cellTouchHandler(*level.levelModel().getCell(0, 0), {0, 1});
    app.run(.4f, FRAME);
    EXPECT_EQ(goal(0), "10");
    app.run(1, FRAME);
    EXPECT_EQ(goal(0), "7");
}

TEST_F(LevelScreen, ARetryBeginsWithTheGoalsAgain) {
    app.run(LEVEL_OPENED, FRAME);
    service<ILevelController>().targetFlyEnded(0, "entity_11");
    services.behaviour.addValue("assembledBomb", 1);
    part<GameUIManager>().onRestartLevel();
    EXPECT_EQ(services.behaviour.collectedData()->assembledBomb, 0) << "what the player does is counted by attempt";
    EXPECT_FALSE(isShown<LeftPanel>() || isShown<RightPanel>());
    app.run(1.5f, FRAME);
    EXPECT_TRUE(isShown<ShowTargetsPopup>());
    app.run(LEVEL_OPENED, FRAME);
    EXPECT_TRUE(isShown<LeftPanel>() && isShown<RightPanel>());
    EXPECT_EQ(goal(0), "10");
}

TEST_F(LevelScreen, PanelsStandBesideACutOutAtEveryRetry) {
    app.device.screen = {2048, 1536};
    const auto places = [this] {
        std::vector<float> found;
        for (SidePanel* panel : {static_cast<SidePanel*>(&part<LeftPanel>()), static_cast<SidePanel*>(&part<RightPanel>())}) {
            panel->setPanelAnchPositionAndView();
            found.push_back(panel->get<Rect>()->position.x);
            found.push_back(panel->sizeInPixels);
        }
        return found;
    };
    app.device.safeSize = {2048, 1536};
    EXPECT_EQ(places(), (std::vector<float>{0, 272, 0, 272}));
    app.device.safeFrom = {44, 0};
    app.device.safeSize = {2004, 1536};
    for (int attempt = 0; attempt < 3; ++attempt) EXPECT_EQ(places(), (std::vector<float>{74, 346, -74, 346}));
    app.device.safeFrom = {0, 0}; // the phone is held the other way round
    EXPECT_EQ(places(), (std::vector<float>{74, 346, -74, 346}));
}

TEST_F(LevelScreen, AWonLevelCountsForThePlayersGroup) {
    app.run(LEVEL_OPENED, FRAME);
    service<ILevelController>().win_TEST_ONLY();
    EXPECT_EQ(services.quests.levelsWon, 1);
}

TEST_F(LevelScreen, ATapBesideTheOpenSettingsClosesThem) {
    app.run(LEVEL_OPENED, FRAME);
    auto& settings = part<SettingsPanel>();
    const Vec3 gear = part<LeftPanel>().settingsButton->object().position();
    const auto isOpenAfterTapping = [&](Vec3 place, float seconds = FRAME) {
        tap(app, place, seconds);
        app.run(.5f, FRAME);
        return settings.isOpen();
    };
    EXPECT_TRUE(isOpenAfterTapping(gear));
    EXPECT_TRUE(isOpenAfterTapping(settings.soundToggle->object().position()));
    EXPECT_FALSE(settings.soundToggle->isOn()) << "no longer muted";
    EXPECT_FALSE(isOpenAfterTapping({0, 4.9f}));

    constexpr float SLOW = .3f;
    EXPECT_TRUE(isOpenAfterTapping(gear, SLOW));
    EXPECT_TRUE(isOpenAfterTapping(settings.soundToggle->object().position(), SLOW));
    EXPECT_TRUE(settings.soundToggle->isOn());
    tap(app, settings.soundToggle->object().position(), .13f);
    EXPECT_TRUE(isOpenAfterTapping(settings.soundToggle->object().position())) << "twice in a row";
    EXPECT_FALSE(isOpenAfterTapping(gear, SLOW));

    service<ILevelController>().onWinFlowStarted();
    EXPECT_FALSE(isOpenAfterTapping(gear)) << "nobody leaves a level that is won";
}

TEST_F(LevelScreen, ManyMatchesArePraised) {
    const struct {
        int matches, group;
    } cases[] = {{2, 0}, {3, 1}, {4, 1}, {5, 2}, {8, 3}, {11, 4}, {12, 5}, {1000, 5}, {1001, 0}};
    for (const auto& one : cases) EXPECT_EQ(ComboMessage::getCorrespondingComboGroup(one.matches), one.group) << one.matches;

    app.run(LEVEL_OPENED, FRAME);
    service<ILevelController>().showComboMessage(2, .5f);
    EXPECT_FALSE(isShown<ComboMessage>());
    service<ILevelController>().showComboMessage(5, .5f);
    EXPECT_TRUE(isShown<ComboMessage>());
    EXPECT_FLOAT_EQ(part<ComboMessage>().object().position().x, .5f);
    EXPECT_EQ(part<ComboMessage>().imageToShow->picture->name, "combos_2");
    app.run(2, FRAME);
    EXPECT_FALSE(isShown<ComboMessage>());
    service<ILevelController>().isLevelCompleted = true;
    service<ILevelController>().showComboMessage(5, .5f);
    EXPECT_FALSE(isShown<ComboMessage>()) << "beside \"Level complete!\"";
}

TEST_F(LevelScreen, GoalsSoundHigherInQuickSuccession) {
    part<SoundManager>().object().destroyNow(); // what isn't found is told
    services.sounds.isMuted = false;
    auto& player = Object::create("Goals").add<GoalSoundPlayer>();
    const auto heard = [&] {
        const std::size_t before = app.log.lines.size();
        player.play(0, "entity_11");
        return app.log.lines.size() > before ? app.log.lines.back().text : "nothing";
    };
    const auto sound = [](int number) { return "Can't find GOAL_INCREMENTED" + std::to_string(number) + " sound"; };
    EXPECT_EQ(heard(), sound(1));
    app.run(.1f, .05f);
    EXPECT_EQ(heard(), "nothing");
    for (const int next : {2, 3, 3}) {
        app.run(.2f, .05f);
        EXPECT_EQ(heard(), sound(next));
    }
    app.run(.8f, .05f);
    EXPECT_EQ(heard(), sound(1));
}

namespace {
struct OneGoal : LevelScreen {
    OneGoal() : LevelScreen({{COLLECT, RED_GEMS, 10}}) {}
};
struct StuckLevel : LevelScreen {
    StuckLevel() : LevelScreen({{COLLECT, RED_GEMS, 10}}, BOARD_WITHOUT_A_MOVE) {}
};
}

TEST_F(OneGoal, StandsInTheMiddle) {
    app.run(1.5f, FRAME);
    EXPECT_EQ(part<ShowTargetsPopup>().target1->get<Rect>()->anchorMin.x, .5f);
    EXPECT_FALSE(part<ShowTargetsPopup>().target2->object().isActive());
    app.run(LEVEL_OPENED, FRAME);
    EXPECT_EQ(part<GameUI_Targets>().targetsView.front()->get<Rect>()->anchorMin.y, .5f);
    EXPECT_EQ(goal(1), "none");
}

TEST_F(StuckLevel, IsDealtAnew) {
    app.run(LEVEL_OPENED, FRAME);
    ILevelController& level = service<ILevelController>();
    EXPECT_EQ(compareBoard(level.levelModel(), BOARD_WITHOUT_A_MOVE), "");
    app.run(4, FRAME);
    EXPECT_NE(compareBoard(level.levelModel(), BOARD_WITHOUT_A_MOVE), "");
    EXPECT_TRUE(level.hintCombination.cellToSwitch);
    EXPECT_TRUE(level.levelModel().isGameFieldStable());
}

// The lists in the popups before and after a level count what stands on its board.
TEST_F(LevelScreen, GoalsAreCountedFromTheLevelsBoard) {
    LevelVO level = readLevelText(R"(
        r   r   r   r   r
        r   r   r   r   r'i2
        r'c1 r  r   r   r'i1

        W3  W3  W3  w2  w2
        W3  W3  W3  w2  w2
        W3  W3  W3  S12 -)");
    const struct {
        RawTarget target;
        std::string row;
    } cases[] = {{{REMOVE, WOOD_BOXES, 12}, "Remove 9"}, {{REMOVE, WALLPAPER, 1}, "Remove 8"},
                 {{REMOVE, ICE, 1}, "Remove 2"},         {{REMOVE, CHAINS, 5}, "Remove 0"},
                 {{REMOVE, STATUES, 5}, "Collect 1"},    {{COLLECT, RED_GEMS, 7}, "Collect 7"}};
    level.levelTargets.emplace();
    for (const auto& one : cases) level.levelTargets->push_back(one.target);

    Object& list = Object::create("List");
    for (int opening = 0; opening < 2; ++opening) {
        showTargetRows(list, level);
        app.step(FRAME);
        ASSERT_EQ(list.children().size(), std::size(cases));
        for (std::size_t i = 0; i < std::size(cases); ++i) {
            const auto& row = *list.children()[i]->get<StartLevelTarget>();
            EXPECT_EQ(row.targetName->text + " " + row.targetCount->text, cases[i].row);
        }
    }
}
