#include "board_game.h"

namespace {

constexpr CommandTypes FALL = CommandTypes::P_FALL_DOWN;

TEST(Fall, SlidesFeedACoveredColumn) {
    auto game = play(R"(
        r r'c1 r
        y .    y
        b .    b
        g .    g
    )");
    game->next(0, "p p");
    game->next(2, "p");

    game->run(FALL);
    EXPECT_BOARD(*game, R"(
        p r'c1 p
        r .    r
        y y    b
        g b    g
    )");
    game->run(FALL);
    EXPECT_BOARD(*game, R"(
        p r'c1 p
        r p    r
        y y    b
        g b    g
    )");
    const std::string full = game->board();
    game->run(FALL);
    EXPECT_EQ(full, game->board());
}

struct Case {
    const char* name;
    const char* before; // gaps are dots
    const char* after;  // one step
};
void PrintTo(const Case& c, std::ostream* out) { *out << c.name; }

class OneStep : public testing::TestWithParam<Case> {};

TEST_P(OneStep, Moves) {
    auto game = play(GetParam().before);
    for (int column = 0; column < game->model().levelSize.x; ++column) game->next(column, "p p p");
    game->run(FALL);
    EXPECT_BOARD(*game, GetParam().after);
}

INSTANTIATE_TEST_SUITE_P(
    Fall, OneStep,
    testing::Values(Case{"a stack moves by one and lets one in", "r\ny\n.", "p\nr\ny"},
                    Case{"down before sideways", "r y\n. .", "p p\nr y"},
                    Case{"left before right", "_ r _\n. k .\n\n_ D _\n- - -", "_ p _\nr k .\n\n_ D _\n- - -"},
                    Case{"a key never slides", "_ k _\n. b .\n\n_ D _\n- - -", "_ k _\n. b .\n\n_ D _\n- - -"},
                    Case{"ice falls, a chain stays", "r'i1 y'c1\n. .", "p y'c1\nr'i1 ."},
                    Case{"a wall below", "r\n.\n\n-/D\n-", "r\n.\n\n-/D\n-"},
                    Case{"a wall above an entry keeps new pieces out", ".\nr\n\n-/U\n-", ".\nr\n\n-/U\n-"},
                    Case{"fall doors are the only entries", ". .\nr y\n\nD -\n- -", "p .\nr y\n\nD -\n- -"},
                    Case{"a portal takes what rests on its entrance", "r .\ny b\n\nIa Oa\n- -", "p r\ny b\n\nIa Oa\n- -"},
                    Case{"an exit is filled through its portal only", "r _\n. y'c1\n\n- _\nOa Ia", "r _\n. y'c1\n\n- _\nOa Ia"}),
    [](auto& info) {
        std::string name = info.param.name;
        std::ranges::replace_if(name, [](char c) { return !std::isalnum(c); }, '_');
        return name;
    });

}
