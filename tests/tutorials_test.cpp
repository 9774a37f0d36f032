// Every lesson can be done on its board, whatever falls in from above, and leaves the board as it found it.
#include "app/played_level.h"
#include "board/boosters/in_game_booster_instances.h"
#include "board/engine/gamefield_locker.h"
#include "board/level_guests.h"
#include "board/model/board_text.h"
#include "board/model/level_model.h"
#include "board/view/board_entrance.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "parts.h"
#include "pupil.h"
#include "shop/shop_popup.h"
#include "ui/level/game_ui_manager.h"
#include "ui/level/in_game_booster_button.h"
#include "ui/level/settings_panel.h"
#include "ui/level/side_panels.h"

#include <gtest/gtest.h>

namespace {

class Pupil {
public:
    Pupil(int number, int seed)
        : number(number),
          level(readLevelChoice(std::to_string(number)), seed, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON) {
        manager().onStepStarted.add([this] { ++started; });
        manager().onStepEnded.add([this] { ++ended; });
    }

    void learn() {
        int count = 0;
        for (const TaughtStep& step : stepsForLevel(number)) {
            ++count;
            ASSERT_TRUE(waitFor([&] { return started == count; })) << "step " << count << " never begins\n"
                                                                   << printBoard(level.board());
            wait(0.5f); // the bubble comes
            expectWordsToFit(step);
            follow(level, step);
            ASSERT_TRUE(waitFor([&] { return ended == count; })) << "step " << count << " never ends\n"
                                                                 << printBoard(level.board());
        }
        ASSERT_TRUE(level.settle());
        EXPECT_EQ(nullptr, manager().getCurrentTutorialStep());
        for (const Cell* cell : level.board().getAllCells()) {
            EXPECT_FALSE(level.controller().gamefieldLocker().isCellLocked(*cell));
            EXPECT_FALSE(level.controller().doubleClickLocker().isCellLocked(*cell));
        }
    }

    PlayedLevel& game() { return level; }
    void forgetSteps() { started = ended = 0; }

private:
    void expectWordsToFit(const TaughtStep& step) const {
        using enum GemColors;
        constexpr std::pair<std::string_view, GemColors> NAMES[]{{"rmchair", RED}, {"Red", RED},     {"amps", YELLOW},
                                                                 {"ushion", BLUE}, {"cacti", GREEN}, {"yarn", MAGENTA}};
        std::map<GemColors, int> lit;
        for (const Cell* cell : cellsOf(step, level.board()))
            if (isContainGem(cell)) ++lit[cell->entity->gemColor()];
        for (const auto& [name, colour] : NAMES) {
            if (step.text.find(name) == std::string_view::npos) continue;
            const int named = lit[colour];
            for (const auto& [other, count] : lit) EXPECT_LE(count, named) << step.text;
        }
    }

    static TutorialManager& manager() { return *scene::first<TutorialManager>(); }

    void wait(float seconds) {
        for (const float end = level.now() + seconds; level.now() < end;) level.frame();
    }
    template <class F> bool waitFor(F isTrue) {
        constexpr float LONGEST = 10; // seconds on a stable board
        float rested = 0;
        while (!isTrue() && rested < LONGEST) {
            level.frame();
            if (level.board().isGameFieldStable()) rested += 1 / 30.f;
        }
        return isTrue();
    }

    const int number;
    PlayedLevel level;
    int started = 0, ended = 0;
};

class Lessons : public testing::TestWithParam<int> {};

TEST_P(Lessons, CanBeDone) {
    for (int seed = 1; seed <= 5; ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        Pupil pupil(GetParam(), seed);
        pupil.learn();
        if (HasFatalFailure()) return;
    }
}

INSTANTIATE_TEST_SUITE_P(Levels, Lessons,
                         testing::Values(1, 3, 4, 5, 6, 7, 9, 10, 11, 13, 14, 16, 18, 21, 23, 26, 29, 31, 32, 37, 38, 49, 70, 101,
                                         141, 161, 181, 242, 310, 351));

TEST(Tutorials, BeginAnewWithEachAttempt) {
    Pupil pupil(1, 1);
    pupil.learn();
    pupil.game().retry();
    EXPECT_NE(nullptr, scene::first<TutorialManager>()->getCurrentTutorialStep());
}

// A level can be lost while its booster waits to be picked.
TEST(Tutorials, TeachABoosterOnceInEachAttempt) {
    Pupil pupil(16, 1);
    for (const auto type : VALUES<InGameBoosterTypes>) // who has none is given one
        service<IPlayerPersistenceManager>().player()->inGameBoosters.setCount(type, 0);
    pupil.game().retry();
    pupil.forgetSteps();
    pupil.game().retry();
    pupil.learn();
}

// The player may leave the booster and play on to the end of the level, with all that the screen has.
TEST(Tutorials, StepAsideForWhoPlaysOn) {
    PlayedLevel level(readLevelChoice("16"), 1, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON);
    const Object& bubble = scene::first<GameUIManager>()->object().find<TutorialPopup>()->object();
    const auto areAllButtonsUsable = [] {
        return part<LeftPanel>().settingsButton->usable &&
               std::ranges::all_of(part<RightPanel>().object().findAll<InGameBoosterButton>(),
                                   [](const InGameBoosterButton* booster) { return booster->get<Button>()->usable; });
    };
    TutorialManager& manager = *scene::first<TutorialManager>();
    int ended = 0;
    manager.onStepEnded.add([&] { ++ended; });
    while (!bubble.isActive()) level.frame();
    EXPECT_FALSE(areAllButtonsUsable());
    ASSERT_TRUE(level.playBestMove());
    ASSERT_TRUE(level.settle());
    EXPECT_FALSE(bubble.isActive());
    EXPECT_TRUE(areAllButtonsUsable());
    ASSERT_NE(nullptr, manager.getAwaitedStep());

    for (int i = 0; i < 120; ++i) level.frame();
    EXPECT_TRUE(scene::find("HintManager")->get<IHintManager>()->isHintShown());

    follow(level, *manager.getAwaitedStep()); // after all
    EXPECT_EQ(ended, 1);
    for (int i = 0; i < 30; ++i) level.frame();
    ASSERT_EQ(TaughtStep::Kind::USE_BOOSTER, manager.getAwaitedStep()->kind);
    EXPECT_FALSE(scene::find("HintManager")->get<IHintManager>()->isHintShown());
}

TEST(Tutorials, LetGoOfABoosterThatWasPickedBefore) {
    for (const char* number : {"1", "16"}) { // a swap; the mitten, which is to be picked then
        PlayedLevel level(readLevelChoice(number), 1, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON);
        auto& mitten = part<InGameBoosterButton>();
        mitten.clicked();
        ASSERT_TRUE(mitten.isSelected());
        while (!isShown<TutorialPopup>()) level.frame();
        EXPECT_FALSE(mitten.isSelected());
    }
}

// They lay below the dark, and their buttons still worked: those of the shop, too.
TEST(Tutorials, WaitForPopupsThatWereOpenedSinceTheLastStep) {
    PlayedLevel level(readLevelChoice("3"), 1, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON);
    while (!isShown<TutorialPopup>()) level.frame();
    follow(level, *scene::first<TutorialManager>()->getAwaitedStep());
    while (isShown<TutorialPopup>()) level.frame();
    part<SettingsPanel>().changeSettingsPanelViewState();
    auto& shop = *part<GameUI_Popups>().showPopup<ShopPopup>();
    for (int i = 0; i < 150; ++i) level.frame();
    EXPECT_FALSE(isShown<TutorialPopup>());
    shop.onCloseClicked();
    while (!isShown<TutorialPopup>()) level.frame();
    EXPECT_FALSE(part<SettingsPanel>().isOpen());
}

TEST(Tutorials, WaitForABoosterAtWork) {
    PlayedLevel level(readLevelChoice("1"), 1, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON);
    const PlayerInGameBoosters& owned = service<IPlayerPersistenceManager>().player()->inGameBoosters;
    const int before = owned.getOverallCountByType(InGameBoosterTypes::DICE);
    part<InGameBoosterInstances>().useInGameBooster(InGameBoosterTypes::DICE, *level.board().getCell(5, 1));
    while (!scene::first<TutorialManager>()->getAwaitedStep()) level.frame();
    EXPECT_EQ(before - 1, owned.getOverallCountByType(InGameBoosterTypes::DICE));
}

TEST(Tutorials, ShowNothingBeforeThePiecesAreSeenAtRest) {
    PlayedLevel level(readLevelChoice("1"), 1, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON);
    while (!scene::first<TutorialManager>()->getAwaitedStep()) level.frame();
    EXPECT_TRUE(level.controller().gamefieldLocker().isCellLocked(*level.board().getCell(0, 4)));
    while (part<BoardEntrance>().isEnabled()) {
        EXPECT_FALSE(scene::find("TintHolder"));
        EXPECT_FALSE(isShown<TutorialPopup>());
        level.frame();
    }
    for (int i = 0; i < 3; ++i) level.frame();
    EXPECT_TRUE(scene::find("TintHolder"));
}

TEST(Tutorials, StayDarkFromOneStepToTheNext) {
    PlayedLevel level(readLevelChoice("16"), 1, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON);
    while (!isShown<TutorialPopup>()) level.frame();
    for (int i = 0; i < 10; ++i) level.frame();
    part<InGameBoosterButton>().clicked();
    for (int i = 0; i < 10; ++i) {
        level.frame();
        float light = 1;
        for (const Object* child : scene::find("LevelView")->children())
            if (child->name() == "TintHolder") light *= 1 - child->get<Fade>()->alpha;
        EXPECT_LT(light, .5f);
    }
}

// A phone is unfolded meanwhile.
TEST(Tutorials, StayBesideWhatTheyPointAt) {
    PlayedLevel level(readLevelChoice("16"), 1, 1 / 30.f, {1600, 720}, PlayedLevel::Tutorials::ON);
    while (!isShown<TutorialPopup>()) level.frame();
    const auto way = [] {
        const Vec3 button = part<TutorialUIBoostersHighlighter>().button(InGameBoosterTypes::HAMMER)->position();
        const Vec3 words = part<TutorialPopup>().messageTranform->object().position();
        return Vec2{button.x - words.x, button.y - words.y} * (1 / Canvas::unit());
    };
    const Vec2 before = way();
    engine().device.fill({1000, 1000});
    engine().device.resized();
    for (int i = 0; i < 5; ++i) level.frame();
    EXPECT_NEAR(way().x, before.x, 1);
    EXPECT_NEAR(way().y, before.y, 1);
}

// Between two attempts the cells of the old one are gone, while a step may wait for them or be at work on them.
TEST(Tutorials, MayBeLeftAtAnyMoment) {
    for (const int frames : {1, 5, 8, 12, 30, 60, 90, 120}) {
        PlayedLevel level(readLevelChoice("1"), 1, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON);
        for (int i = 0; i < 45; ++i) level.frame();
        level.swap({5, 1}, {5, 2});
        for (int i = 0; i < frames; ++i) level.frame();
        level.retry();
        for (int i = 0; i < 60; ++i) level.frame();
        EXPECT_NE(nullptr, scene::first<TutorialManager>()->getCurrentTutorialStep()) << frames;
        scene::load("TransitionScene");
        for (int i = 0; i < 10; ++i) level.frame();
    }
}

TEST(Tutorials, EndWhenTheLevelIsWon) {
    PlayedLevel level(readLevelChoice("1"), 1, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON);
    const TutorialManager& manager = *scene::first<TutorialManager>();
    while (!manager.getAwaitedStep()) level.frame();
    level.board().onLevelTargetsComplete();
    for (int i = 0; i < 60; ++i) level.frame();
    EXPECT_EQ(nullptr, manager.getCurrentTutorialStep());
}

// A floor below a special piece doesn't keep it from firing, a chain does.
TEST(Tutorials, AskThePieceWhetherItCanBeTapped) {
    for (const bool isChained : {false, true}) {
        PlayedLevel level(readLevelChoice("4"), 1, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON);
        const TutorialManager& manager = *scene::first<TutorialManager>();
        while (!manager.getAwaitedStep()) level.frame();
        Cell& cell = *level.board().getCell(5, 5);
        if (!isChained) cell.modifiers.add(Modifier(CellModifierTypes::PARQUET, 2));
        follow(level, *manager.getAwaitedStep());
        for (int i = 0; i < 60 && !isContainBonus(&cell); ++i) level.frame();
        ASSERT_TRUE(isContainBonus(&cell));
        if (isChained) cell.entity->modifiers.add(Modifier(EntityModifierTypes::CHAIN));
        for (int i = 0; i < 90; ++i) level.frame();
        EXPECT_EQ(isChained, !manager.getAwaitedStep());
    }
}

TEST(Tutorials, LeaveOutWhatTheBoardNoLongerAllows) {
    PlayedLevel level(readLevelChoice("3"), 1, 1 / 30.f, ::Setup{}.screen, PlayedLevel::Tutorials::ON);
    TutorialManager& manager = *scene::first<TutorialManager>();
    int started = 0;
    manager.onStepStarted.add([&] { ++started; });
    level.board().getCell({8, 2})->entity->modifiers.add(Modifier(EntityModifierTypes::CHAIN)); // the first swap
    const ITutorialStep* const first = manager.getCurrentTutorialStep();
    while (!started) level.frame();
    ITutorialStep* const second = manager.getCurrentTutorialStep();
    ASSERT_NE(nullptr, second);
    EXPECT_NE(first, second);
    for (int i = 0; i < 60; ++i) level.frame();
    EXPECT_EQ(1, started);
    EXPECT_EQ(second, manager.getCurrentTutorialStep());
}

}
