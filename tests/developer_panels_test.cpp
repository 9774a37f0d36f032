// What the makers of the game can do in a level and on the map, and players can't.
#include "board/engine/field_click_handler.h"
#include "board/i_level_controller.h"
#include "board/model/common_use_methods.h"
#include "board/model/level_history.h"
#include "board/model/level_model.h"
#include "board/refill/algorithm_log.h"
#include "board/specials/glider_helper.h"
#include "board/view/cell_view.h"
#include "core/app_services.h"
#include "engine/services.h"
#include "engine/text.h"
#include "finger.h"
#include "parts.h"
#include "started_game.h"
#include "ui/debug/level_panels.h"
#include "ui/debug/overlays.h"
#include "ui/debug/progress_panel.h"
#include "ui/tutorials/tutorial_manager.h"

namespace {

constexpr float BOARD_THERE = 5;

class DeveloperPanels : public StartedGame {
protected:
    DeveloperPanels() { TutorialManager::enableTutorial = false; }

    void press(std::string_view name) {
        SCOPED_TRACE(name);
        for (const Object* top : scene::tops())
            for (const Button* button : top->findAll<Button>())
                if (button->isActive() && button->object().name() == name) return tap(app, button->object().position());
        FAIL() << "there is no such button";
    }
    static LevelID level() { return service<ILevelProgression>().getCurrentLevelId(); }
};

}

TEST_F(DeveloperPanels, PlayersNeverSeeTheWayThere) {
    for (const bool isForDevelopers : {true, false}) {
        DeveloperAccess::isOpen = isForDevelopers;
        enter("GameScene", BOARD_THERE);
        const auto isThere = [] { return part<GameUI_Debug>().showButton->isActive(); };
        EXPECT_EQ(isThere(), isForDevelopers);
        service<ILevelController>().restartLevelHandler();
        wait(BOARD_THERE);
        EXPECT_EQ(isThere(), isForDevelopers) << "after a retry";
        enter("TransitionScene", 1);
        EXPECT_EQ(scene::find("Show") != nullptr, isForDevelopers) << "on the map";
    }
}

TEST_F(DeveloperPanels, ATapGivesACellTheChosenPiece) {
    enter("GameScene", BOARD_THERE);
    for (const char* name : {"Show", "Pieces", "Other page", "Rocket_h"}) press(name);
    const Cell* gem = CommonUseMethods::getRandomCellForEndGameBooster(service<ILevelController>().levelModel());
    ASSERT_TRUE(gem);
    tap(app, gem->view->object().position());
    EXPECT_EQ(gem->entity->bonusType(), BonusTypes::ROCKET_H);
    press("Back");
    EXPECT_FALSE(FieldClickHandler::putPieceOfDeveloper) << "taps select again";
}

TEST_F(DeveloperPanels, EachButtonOfALevelDoesWhatItSays) {
    enter("GameScene", BOARD_THERE);
    const auto bonuses = [] {
        return std::ranges::count_if(service<ILevelController>().levelModel().getAllCells(),
                                     [](const Cell* cell) { return isContainBonus(cell); });
    };
    const int coins = GameSession::Instance()->GetCoins();
    for (const char* name :
         {"Show", "Level", "10 stars", "1000 coins", "Rocket_v", "Rocket_h", "Glider", "Bomb", "Rainbow", "BombAndRocket"})
        press(name);
    EXPECT_EQ(GameSession::Instance()->GetStars(), 10);
    EXPECT_EQ(GameSession::Instance()->GetCoins(), coins + 1000);
    EXPECT_EQ(bonuses(), 7);
    for (const char* name : {"Forget the rooms", "Yes"}) press(name);
    EXPECT_EQ(scene::name(), "GameScene");
    press("TwoTargets");
    EXPECT_EQ(std::exchange(GliderHelper::numberOfTargets, 1), 2);
    press("One move left");
    EXPECT_EQ(service<ILevelController>().levelHistory().countOfMoves(), 1);

    for (const char* name : {"Show", "Refill", "Next page", "Next page", "Save", "Formula", "Formula", "Log of the refill"})
        press(name);
    EXPECT_TRUE(engine().preferences.has("minCellWorthCount") && GFF_Loger::logsState);
    press("Log of the refill");
    EXPECT_FALSE(GFF_Loger::logsState);
    press("Back");
    for (const char* name : {"Show", "Data", "Back", "Show", "Frame rate", "Console", "Errors", "All Log"}) press(name);
    EXPECT_TRUE(part<FPSView>().label->isActive() && part<LogConsole>().window->isActive());
    press("Close");

    press("Level");
    press("Win");
    EXPECT_TRUE(service<ILevelController>().isLevelCompleted);
}

TEST_F(DeveloperPanels, LevelsAreReachedByTheirNumber) {
    struct {
        const char* typed;
        int level;
    } constexpr CASES[]{{"12", 12}, {"7.1", 7}, {"12a", 7}, {"1.2.3", 7}, {"", 7}, {"99999999999", 7}, {"3.", 3}};
    auto& chooser = Object::create("Chooser").add<LevelChooser>();
    for (const auto& [typed, expected] : CASES) {
        chooser.OnInputLevelChanged(typed);
        chooser.GoToLevel();
        EXPECT_EQ(level().id, expected) << typed;
    }
    chooser.NextLevelClicked();
    EXPECT_EQ(level().id, 4);
    for (int i = 0; i < 5; ++i) chooser.PrevLevelClicked();
    EXPECT_EQ(level().id, 1);
}

TEST_F(DeveloperPanels, ProgressIsLostOnlyAfterAYes) {
    player().currentLevel = 9;
    enter("TransitionScene", 1);
    for (const char* name : {"Show", "10 stars", "1000 coins", "Forget the levels", "No"}) press(name);
    EXPECT_EQ(GameSession::Instance()->GetStars(), 10);
    EXPECT_EQ(level().id, 9);
    const int coins = GameSession::Instance()->GetCoins();
    for (const char* name : {"Forget the levels", "Yes"}) press(name);
    wait(.1f);
    EXPECT_EQ(level().id, 1);
    EXPECT_EQ(GameSession::Instance()->GetCoins(), coins - 1000);
    EXPECT_EQ(scene::name(), "Lobby");

    enter("TransitionScene", 1);
    for (const char* name : {"Show", "Console", "Close", "Frame rate", "Forget the rooms", "Yes"}) press(name);
    wait(.1f);
    EXPECT_EQ(scene::name(), "Lobby");
}

TEST_F(DeveloperPanels, TheConsoleKeepsTheNewestLines) {
    enter("TransitionScene", 1);
    auto& console = part<LogConsole>();
    console.showHide();
    console.show("Warnings");
    for (int i = 1; i <= 100; ++i) engine().log.warning("<b>" + std::to_string(i));
    enter("GameScene", .5f);
    EXPECT_EQ(&part<LogConsole>(), &console) << "it outlives its scene";
    const std::string& shown = console.shownLog->text;
    EXPECT_TRUE(shown.find("100") != shown.npos && shown.find("20<") == shown.npos) << shown;
}
