// The words of every lesson, on three shapes of screen. To look at them: PICTURES=some/folder build/lessons_drawing_test
#include "app/played_level.h"
#include "engine/text.h"
#include "engine/widgets.h"
#include "parts.h"
#include "pupil.h"
#include "shown_pictures.h"
#include "ui/level/combo_message.h"
#include "ui/level/tutorial_popup.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

constexpr int LEVELS = 360;

class Lessons : public testing::TestWithParam<Vec2> {
protected:
    void go(int number) {
        PlayedLevel level(readLevelChoice(std::to_string(number)), 1, 1 / 30.f, GetParam(), PlayedLevel::Tutorials::ON);
        int count = 0;
        for (const TaughtStep& step : stepsForLevel(number)) {
            SCOPED_TRACE(concat("level ", number, ", \"", step.text, '"'));
            for (int i = 0; i < 600 && !isShown<TutorialPopup>(); ++i) level.frame();
            ASSERT_TRUE(isShown<TutorialPopup>());
            for (int i = 0; i < 15; ++i) level.frame(); // it pops up
            look(step, level.board());
            const auto [width, height] = GetParam();
            pictures.draw(concat(number, '-', ++count, '-', static_cast<int>(width), 'x', static_cast<int>(height)));
            follow(level, step);
            for (int i = 0; i < 30 && isShown<TutorialPopup>(); ++i) level.frame();
        }
        pictures.close();
    }

private:
    static void look(const TaughtStep& step, const LevelModel& board) {
        const Text& words = *part<TutorialPopup>().description;
        EXPECT_TRUE(words.isWhole());
        EXPECT_FALSE(isShown<ComboMessage>());
        EXPECT_LE(std::ranges::count(step.text, '\n'), 1);
        const auto [centre, size] = words.object().parent()->get<Sprite>()->bounds();
        const auto cells = cellsOf(step, board);
        if (cells.size() == board.getAllCells().size()) return;
        for (const Cell* cell : cells) {
            const Vec3 away = getViewPosition(*cell) - centre;
            EXPECT_FALSE(std::abs(away.x) < size.x / 2 && std::abs(away.y) < size.y / 2)
                << "hide " << cell->positionInModel.x << ',' << cell->positionInModel.y;
        }
    }

    ShownPictures pictures;
};

TEST_P(Lessons, LeaveToBeSeenWhatTheySpeakOf) {
    for (int level = 1; level <= LEVELS; ++level)
        if (!stepsForLevel(level).empty()) go(level);
}

INSTANTIATE_TEST_SUITE_P(All, Lessons, testing::Values(Vec2{1600, 720}, Vec2{1366, 1024}, Vec2{1024, 1024}),
                         [](const testing::TestParamInfo<Vec2>& shape) {
                             return concat(static_cast<int>(shape.param.x), 'x', static_cast<int>(shape.param.y));
                         });

}
