#include "engine/engine.h"
#include "engine/headless.h"
#include "engine/letters.h"
#include "finger.h"

#include <gtest/gtest.h>

#include <cmath>
#include <ctime>
#include <utility>

namespace {
class Widgets : public testing::Test {
protected:
    Widgets() {
        Object::create("Main Camera").add<Camera>();
        canvas.add<Rect>();
        canvas.add<Canvas>();
    }
    void resize(Vec2 pixels) {
        app.device.screen = app.device.safeSize = pixels;
        app.device.safeFrom = {};
    }
    static Rect& rect(Object& parent, Vec2 size, Vec2 anchor = {.5f, .5f}) {
        Rect& rect = Object::create("widget", &parent).add<Rect>();
        rect.sizeDelta = size;
        rect.anchorMin = rect.anchorMax = anchor;
        return rect;
    }
    HeadlessApp app;
    Object& canvas = Object::create("UI");
};
void expectNear(Vec3 place, Vec2 expected, const char* what) {
    EXPECT_NEAR(place.x, expected.x, 1e-3f) << what;
    EXPECT_NEAR(place.y, expected.y, 1e-3f) << what;
}
}

TEST_F(Widgets, StandInTheWorldOfTheBoardAtAnyTime) {
    Object& panel = rect(canvas, {300, 600}, {0, .5f}).object();
    panel.get<Rect>()->pivot = {0, .5f};
    Rect& icon = rect(panel, {100, 100}, {1, 1});
    icon.position = {-50, -50};
    panel.setActive(false); // a flight may end at a counter that isn't shown yet

    resize({2048, 1536}); // a canvas unit is a pixel, 153.6 of them a unit of the world
    expectNear(icon.object().position(), {(-1024 + 250) / 153.6f, 250 / 153.6f}, "4:3");
    resize({2400, 1080}); // sqrt(2400 / 2048) * sqrt(1080 / 1536) pixels
    const float unit = std::sqrt(2400 / 2048.f) * std::sqrt(1080 / 1536.f);
    EXPECT_FLOAT_EQ(Canvas::scale(), unit);
    expectNear(icon.object().position(), {(-1200 + 250 * unit) / 108, 250 * unit / 108}, "20:9");

    icon.object().setPosition({1, 2}); // what moves it in the world moves it on the canvas
    expectNear(icon.object().position(), {1, 2}, "moved");
    scene::find("Main Camera")->setPosition({10, 0}); // panels stay put on the screen while a room is panned
    expectNear(icon.object().position(), {11, 2}, "panned");
}

TEST_F(Widgets, StretchWithTheirParent) {
    resize({2048, 1536});
    Rect& outer = rect(canvas, {0, 0});
    outer.anchorMin = {0, 0};
    outer.anchorMax = {1, .5f};
    outer.sizeDelta = {-48, -68};
    EXPECT_EQ(outer.size(), (Vec2{2000, 700}));
    Rect& inner = rect(outer.object(), {0, 0});
    inner.anchorMin = {.5f, 0};
    inner.anchorMax = {1, 1};
    EXPECT_EQ(inner.size(), (Vec2{1000, 700}));
    expectNear(inner.object().localPosition(), {500, 0}, "right half");
}

TEST_F(Widgets, KeepClearOfCutOuts) {
    resize({2048, 1536});
    app.device.safeFrom = {100, 0};
    app.device.safeSize = {1948, 1536};
    Rect& panel = rect(canvas, {300, 300}, {0, .5f});
    expectNear(panel.object().localPosition(), {-1024, 0}, "background");
    panel.insideSafeArea = true;
    expectNear(panel.object().localPosition(), {-924, 0}, "content");

    Rect& bar = rect(canvas, {0, 0});
    bar.anchorMin = {0, 0}, bar.anchorMax = {1, 1};
    Rect& content = rect(bar.object(), {0, 0}, {0, .5f});
    content.insideSafeArea = true;
    bar.position = {-500, -300};
    expectNear(content.object().localPosition(), {-924, 0}, "comes along with a bar that slides in");
}

TEST_F(Widgets, GridsPlaceTheirActiveChildren) {
    resize({2048, 1536});
    Rect& grid = rect(canvas, {210, 0});
    Grid& rules = grid.object().add<Grid>();
    rules.columns = 2;
    rules.cellSize = {100, 50};
    rules.gap = {10, 10};
    Rect* cells[4];
    for (Rect*& cell : cells) cell = &rect(grid.object(), {1, 1});
    EXPECT_EQ(grid.size(), (Vec2{210, 110}));
    expectNear(cells[3]->object().localPosition(), {55, -30}, "lower right");
    EXPECT_EQ(cells[3]->size(), (Vec2{100, 50}));
    cells[0]->object().setActive(false);
    expectNear(cells[3]->object().localPosition(), {-55, -30}, "moved up");
}

TEST_F(Widgets, RowsOfAListMayHaveTheirOwnHeights) {
    Rect& grid = rect(canvas, {100, 0});
    Grid& rules = grid.object().add<Grid>();
    rules.cellSize = {100, 0};
    rules.gap = {0, 10};
    Rect* rows[4];
    const float heights[] = {50, 90, 20, 70};
    for (int i = 0; i < 4; ++i) rows[i] = &rect(grid.object(), {1, heights[i]});
    EXPECT_EQ(grid.size(), (Vec2{100, 260}));
    EXPECT_EQ(rows[2]->size(), (Vec2{100, 20}));
    expectNear(rows[2]->object().localPosition(), {0, 130 - 170}, "third");
    rows[3]->object().setActive(false);
    EXPECT_EQ(grid.size(), (Vec2{100, 180}));
    rows[0]->sizeDelta.y = 100;
    expectNear(rows[2]->object().localPosition(), {0, 115 - 220}, "its neighbour has grown");
}

TEST_F(Widgets, AListInAnotherTakesDragsThatRunItsWay) {
    resize({2048, 1536});
    Object& outer = rect(canvas, {400, 300}).object();
    ScrollView& upright = outer.add<ScrollView>();
    Rect& rows = rect(outer, {400, 1300}, {.5f, 1});
    rows.pivot = {.5f, 1};
    Object& row = rect(rows.object(), {400, 300}, {.5f, 1}).object();
    row.get<Rect>()->pivot = {.5f, 1};
    row.add<Sprite>().catchesTouches = true;
    ScrollView& sideways = row.add<ScrollView>();
    sideways.across = true;
    sideways.upright = false;
    rect(row, {900, 300}, {0, .5f}).pivot = {0, .5f};
    const auto drag = [&](Vec2 way) {
        pointer::down(0, {1024, 768});
        app.step(.03f);
        pointer::move(0, Vec2{1024, 768} + way);
        app.step(.03f);
        const std::pair moved{sideways.place().x, 1 - upright.place().y};
        pointer::up(0, Vec2{1024, 768} + way);
        app.run(2);
        return moved;
    };
    const auto [right, still] = drag({-100, 30});
    EXPECT_GT(right, .1f);
    EXPECT_EQ(still, 0);
    const float before = sideways.place().x;
    const auto [same, up] = drag({-30, 100});
    EXPECT_EQ(same, before);
    EXPECT_GT(up, .05f);
}

TEST_F(Widgets, ListsScrollAndComeBack) {
    resize({2048, 1536});
    Object& view = rect(canvas, {400, 300}).object();
    ScrollView& list = view.add<ScrollView>();
    view.add<Sprite>().catchesTouches = true;
    Rect& rows = rect(view, {400, 1300}, {.5f, 1});
    rows.pivot = {.5f, 1};
    EXPECT_EQ(list.place(), (Vec2{0, 1})); // begins at the top
    list.setPlace({0, .25f});
    EXPECT_FLOAT_EQ(list.place().y, .25f);
    EXPECT_FLOAT_EQ(rows.position.y, 750);

    list.setPlace({0, 1});
    pointer::down(0, {1024, 768});
    app.step(1 / 30.f);
    pointer::move(0, {1024, 668});
    app.step(1 / 30.f);
    EXPECT_GT(list.place().y, 1.f); // pulled over its edge
    pointer::up(0, {1024, 668});
    app.run(2);
    EXPECT_NEAR(list.place().y, 1, 1e-3f);
}

TEST_F(Widgets, AThrownListGlidesOnFromWhereItIsAndStopsUnderAFinger) {
    constexpr float FRAME = 1 / 30.f, FAST = 50; // a frame
    resize({2048, 1536});
    Object& view = rect(canvas, {400, 300}).object();
    view.add<ScrollView>();
    view.add<Sprite>().catchesTouches = true;
    Rect& rows = rect(view, {400, 9000}, {.5f, 1});
    rows.pivot = {.5f, 1};
    float seen = 0;
    const auto step = [&] {
        app.step(FRAME);
        return rows.position.y - std::exchange(seen, rows.position.y);
    };
    pointer::down(0, {1024, 768});
    step();
    for (int i = 1; i <= 5; ++i) {
        pointer::move(0, {1024, 768 + FAST * static_cast<float>(i)});
        EXPECT_FLOAT_EQ(step(), FAST);
    }
    pointer::move(0, {1024, 768 + FAST * 6});
    pointer::up(0, {1024, 768 + FAST * 6}); // in the same frame, as displays report it
    float last = FAST;
    for (int i = 0; i < 10; ++i) {
        const float now = step();
        EXPECT_LE(now, last);
        EXPECT_GT(now, last * .85f);
        last = now;
    }
    pointer::down(0, {1024, 768});
    EXPECT_EQ(step(), 0);
    pointer::up(0, {1024, 768});
    rows.sizeDelta.y = 100; // a search has found less
    step();
    EXPECT_EQ(rows.position.y, 0);
}

TEST_F(Widgets, TogglesTellOfTouchesOnly) {
    resize({2048, 1536});
    Object& object = rect(canvas, {100, 100}).object();
    object.add<Sprite>().catchesTouches = true;
    Toggle& toggle = object.add<Toggle>();
    std::string told;
    toggle.changed.add([&](bool on) { told += on ? "on " : "off "; });
    toggle.setOn(true);
    for (int i = 0; i < 2; ++i) {
        pointer::down(0, {1024, 768});
        app.step(.1f);
        pointer::up(0, {1024, 768});
        app.step(.1f);
    }
    EXPECT_EQ(told, "off on ");
    toggle.usable = false;
    pointer::down(0, {1024, 768});
    app.step(.1f);
    pointer::up(0, {1024, 768});
    app.step(.1f);
    EXPECT_EQ(told, "off on ");
}

TEST_F(Widgets, ButtonsKeepTheirSizeHoweverQuicklyTheyArePressed) {
    Object& object = Object::create("Button");
    Pressable& button = object.add<Button>();
    object.setLocalScale({.7f, .7f, 1});
    scaleTo(object, 1, .3f);
    for (int press = 0; press < 5; ++press) {
        app.step(.02f);
        button.pressed(Touch{});
        app.step(.02f);
        button.released(Touch{});
    }
    app.run(1);
    EXPECT_EQ(object.localScale(), Vec3(1, 1, 1));
}

TEST_F(Widgets, AButtonThatFadesWhileItCantBeUsedStaysAsItHasBecome) {
    Object& object = Object::create("Button");
    Sprite& sprite = object.add<Sprite>();
    sprite.colour = {1, .5f, 1, 0};
    Pressable& button = object.add<Button>();
    button.usable = false;
    app.step(.1f);
    sprite.colour.a = .7f;
    button.usable = true;
    app.step(.1f);
    EXPECT_EQ(sprite.colour, (Colour{1, .5f, 1, .7f}));
}

TEST_F(Widgets, FieldsTakeTypedText) {
    resize({2048, 1536});
    Object& object = rect(canvas, {400, 100}).object();
    object.add<Sprite>().catchesTouches = true;
    InputField& field = object.add<InputField>();
    field.limit = 4;
    std::string told;
    field.changed.add([&](std::string text) { told += text + ","; });
    field.ended.add([&](std::string text) { told += "end " + text; });
    Button& search = rect(canvas, {10, 10}).object().add<Button>();
    search.clicked.add([&] { told += ",search"; });
    field.done = &search;
    pointer::type("lost"); // nobody edits
    app.step(.1f);
    field.edit();
    for (const char* typed : {"Zo", "\xc3\xab", "\b", "e ab", "\n"}) {
        pointer::type(typed);
        app.step(.1f);
    }
    EXPECT_EQ(told, "Zo,Zo\xc3\xab,Zo,Zoe ,end Zoe ,search");
    EXPECT_FALSE(field.isEditing());

    tap(app, object.position());
    tap(app, object.position());
    EXPECT_TRUE(field.isEditing());
    told.clear();
    tap(app, {3, 3});
    EXPECT_EQ(told, "end Zoe ") << "a touch elsewhere ends it";
}

TEST_F(Widgets, TheCursorOfAFieldMovesWithKeysAndTouch) {
    resize({2048, 1536});
    Object& object = rect(canvas, {400, 100}).object();
    object.add<Sprite>().catchesTouches = true;
    Rect& room = rect(object, {200, 80});
    Text& shown = room.object().add<Text>();
    shown.wraps = false;
    shown.side = Text::Side::LEFT;
    InputField& field = object.add<InputField>();
    const auto type = [&](std::string typed) {
        pointer::type(typed);
        app.step(.03f);
        return field.text;
    };
    field.edit();
    type("Zo\xc3\xab");
    EXPECT_EQ(type({keys::LEFT, 'x', keys::BACK, keys::BACK, keys::DELETE}), "Z");
    EXPECT_EQ(type({'a', keys::FIRST, 'b', keys::RIGHT, 'c', keys::LAST, 'd'}), "bZcad");
    const Vec3 afterFirst = room.object().position() + Vec3{(shown.penAt(1).x + 1) / 153.6f, 0, 0};
    tap(app, afterFirst);
    EXPECT_EQ(type("-"), "b-Zcad");

    const auto isInSight = [&](std::size_t letter) {
        const float x = shown.penAt(letter).x;
        return x >= -100 && x <= 100;
    };
    type({keys::LAST});
    const std::size_t letters = type(std::string(40, 'm')).size();
    EXPECT_TRUE(isInSight(letters)) << "what is typed";
    EXPECT_FALSE(isInSight(0));
    type({keys::FIRST});
    EXPECT_TRUE(isInSight(0));
    type({keys::LAST, keys::DONE});
    app.step(.03f);
    EXPECT_TRUE(isInSight(0)) << "a long name shows its beginning";

    struct {
        std::string typed, left;
    } const EMOJI[]{{"\U0001f98a", ""},
                    {"a\U0001f469\U0001f3fd\u200d\U0001f680", "a"},
                    {"\u2764\ufe0f\u2764\ufe0f", "\u2764\ufe0f"},
                    {"\U0001f1e9\U0001f1ea\U0001f1eb\U0001f1f7", "\U0001f1e9\U0001f1ea"}};
    for (const auto& [typed, left] : EMOJI) {
        field.text.clear();
        field.edit();
        EXPECT_EQ(type(typed + keys::BACK), left) << typed;
    }

    field.digits = true;
    field.text.clear();
    field.edit();
    EXPECT_EQ(type("1a-2 3"), "123");
}

TEST_F(Widgets, LettersThatOurFontsLackComeFromOthers) {
    Text& text = canvas.add<Text>();
    const auto width = [&](const char* word) {
        text.text = word;
        return text.measured().x;
    };
    for (const Text::Font font : {Text::Font::TEXT, Text::Font::DISPLAY}) {
        text.font = font;
        for (const char* word :
             {"\u0141\u2026", "\u0416\u0491", "\u03c0\u03b1", "\u5f20\u4f1f", "\u3055\u30ab", "\uae40\ubbfc", "\u05d3\u05d5"})
            EXPECT_GT(width(word), 20) << word;
    }
    EXPECT_FALSE(app.log.has("No font has")) << "none of them is a box";
    EXPECT_GT(width("\U000e0100\U000f1234"), 5) << "no letter is dropped";
    EXPECT_TRUE(app.log.has("No font has"));
}

TEST_F(Widgets, LettersOfAllScriptsCanBeDrawn) { // some fonts have strokes without a length
    constexpr std::pair<char32_t, char32_t> SCRIPTS[] = {{0x391, 0x3ce},   {0x410, 0x45f},   {0x531, 0x586},    {0x5d0, 0x5ea},
                                                         {0x621, 0x64a},   {0x900, 0x1200},  {0x1780, 0x17b3},  {0x3041, 0x30fa},
                                                         {0x4e00, 0x4e40}, {0xac00, 0xac40}, {0x1f600, 0x1f640}};
    Letters& all = Letters::all();
    const Letters::Glyph* last = nullptr;
    for (const auto& [first, end] : SCRIPTS)
        for (char32_t letter = first; letter <= end; ++letter)
            for (const Letters::Shape& shape : all.shape(Text::Font::TEXT, {letter}, {0}))
                last = all.glyph(shape, Letters::step(40), Letters::Look::PLAIN);
    ASSERT_TRUE(last);
    EXPECT_TRUE(last->isPainted) << "emoji have colours of their own";
}

TEST_F(Widgets, LettersThatBelongTogetherBecomeOne) {
    Text& text = canvas.add<Text>();
    const auto width = [&](const char* letters) {
        text.text = letters;
        return text.measured().x;
    };
    EXPECT_LT(width("\u0915\u094d\u0937"), width("\u0915\u0937")) << "Hindi: k and sha";
    EXPECT_LT(width("\u0644\u0627"), width("\u0644") + width("\u0627")) << "Arabic: lam and alef";
    EXPECT_FLOAT_EQ(width("\U0001f469\U0001f3fd\u200d\U0001f680"), width("\U0001f98a"))
        << "a woman with a rocket flies through space";
    EXPECT_FLOAT_EQ(width("Zoe\u0308"), width("Zo\u00eb"));
    EXPECT_FALSE(app.log.has("No font has"));
}

TEST_F(Widgets, PilesOfMarksEnd) {
    const auto shape = [](char32_t letter, char32_t mark, std::size_t count) {
        std::vector<char32_t> letters(count, letter);
        for (std::size_t i = 1; i < count; i += 2) letters[i] = mark;
        return Letters::all().shape(Text::Font::TEXT, letters, std::vector<std::int8_t>(count));
    };
    constexpr std::pair<char32_t, char32_t> PILES[] = {{U'\u00ad', U'\u0301'},  // nobody sees what lies between the marks
                                                       {U'\u1780', U'\u17d2'}}; // Khmer: each letter below the last one
    for (const auto& [letter, mark] : PILES) {
        float farthest = 0;
        for (const Letters::Shape& one : shape(letter, mark, 20'000)) farthest = std::max(farthest, std::abs(one.offset.y));
        EXPECT_LT(farthest, 3) << "the other rows stay free";
    }

    const std::clock_t begin = std::clock();
    shape(U'\u1000', U'\u1039', 200'000); // one syllable in Burmese, on which HarfBuzz may abort
    EXPECT_LT(std::clock() - begin, 5 * CLOCKS_PER_SEC) << "nobody waits half a minute for a message";
}

TEST_F(Widgets, TextsMeasureThemselvesWithoutAScreen) {
    resize({2048, 1536});
    Rect& place = rect(canvas, {300, 60});
    Text& text = place.object().add<Text>();
    text.size = 40;
    text.text = "short";
    const float one = text.measured().x;
    EXPECT_GT(one, 60);
    text.text = "<size=400>s</size>";
    const float typed = text.measured().x;
    text.markup = true;
    EXPECT_NE(text.measured().x, typed) << "a player may be called like that";
    text.text = Text::plain(text.text);
    EXPECT_FLOAT_EQ(text.measured().x, typed);
    text.text = "<color=#FF0000>short</color>"; // a tag takes no room
    EXPECT_FLOAT_EQ(text.measured().x, one);
    text.text = "1 < 2 <3";
    EXPECT_GT(text.measured().x, one); // but what is none is shown
    text.text = "a text that needs more than one line";
    EXPECT_GT(text.measured().y, 90);
    text.wraps = false;
    EXPECT_GT(text.measured().x, 300);
    text.shrinks = true;
    EXPECT_LE(text.measured().x, 300);
}

TEST_F(Widgets, WordsWithoutBlanksBreakWhereTheirReadersExpectIt) {
    Text& text = rect(canvas, {130, 400}).object().add<Text>();
    text.size = 40;
    const auto firstOfSecondRow = [&](const char* words) {
        text.text = words;
        std::size_t letter = 1;
        while (text.penAt(letter).y == text.penAt(0).y) ++letter;
        return letter;
    };
    EXPECT_EQ(firstOfSecondRow("\u91d1\u91d1\u91d1\u91d1\u91d1"), 3);
    EXPECT_EQ(firstOfSecondRow("\u91d1\u91d1\u91d1\u3001\u91d1"), 2) << "not before a comma";
    EXPECT_EQ(firstOfSecondRow("\u91d1\u91d1\u300c\u91d1\u91d1"), 2) << "not behind an opening bracket";
    EXPECT_EQ(firstOfSecondRow("ab \u91d1\u91d1\u91d1"), 4) << "where there is most room, blanks or not";
    EXPECT_EQ(firstOfSecondRow("\u0e2a\u0e27\u0e31\u0e2a\u0e14\u0e35\u0e04\u0e23\u0e31\u0e1a"), 6) << "sawatdi | khrap";
}

TEST_F(Widgets, WhatStaysTooLongEndsInDots) {
    Text& text = rect(canvas, {300, 60}).object().add<Text>();
    text.size = 40;
    text.shrinks = true;
    text.text = "W";
    const float full = text.capital();
    for (const bool wraps : {false, true})
        for (const char* letter : {"W", "\u05d0", "\U0001f98a", "a "}) {
            text.wraps = wraps;
            text.text.clear();
            for (int i = 0; i < 300; ++i) text.text += letter;
            EXPECT_LE(text.measured().x, 300) << letter;
            EXPECT_GT(text.measured().x, 200) << letter;
            EXPECT_LE(text.measured().y, 60) << letter;
            EXPECT_GE(text.capital(), full * .59f) << letter;
        }
}
