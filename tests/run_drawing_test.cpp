#include "engine/engine.h"
#include "engine/frame.h"
#include "engine/headless.h"
#include "engine/run.h"
#include "engine/screen.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>
#include <unistd.h>

namespace {
constexpr float FRAME = 1 / 30.f;

std::string bytesOf(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// A button that is pressed while things move, and a text that tells of it.
std::string play(RunPlan::Kind kind, const Recording& recording, const std::filesystem::path& picture) {
    HeadlessApp app({.seed = 3, .screen = {640, 480}});
    Object::create("Main Camera").add<Camera>();
    Object& canvas = Object::create("UI");
    canvas.add<Rect>();
    canvas.add<Canvas>();
    Object* button = instantiate("Prefabs/UI/Button", &canvas);
    Text& label = *button->find<Text>();
    button->get<Button>()->clicked.add([&] { label.text = "Thanks"; });
    Object& piece = Object::create("piece");
    piece.add<Sprite>().picture = resources::picture("View/Textures/GameField/Entities/entity_11");
    moveTo(piece, {3, 2}, 1);
    Particles& sparks = piece.add<Particles>();
    sparks.rate = 60;
    sparks.picture = resources::picture("View/Textures/Effects/sparkle");

    RunPlan plan{.kind = kind,
                 .title = "",
                 .scene = "",
                 .picture = picture,
                 .moments = {"0.6"},
                 .record = "",
                 .recordStart = "",
                 .replay = recording};
    EXPECT_EQ(run(app, std::move(plan)), 0);
    EXPECT_EQ(label.text, "Thanks");
    return bytesOf(picture);
}
}

TEST(Run, RecordedTouchesGiveTheSamePictureInWindowsAndWithoutOne) {
    registerEngine();
    setenv("SDL_VIDEODRIVER", "offscreen", 0); // where there is a display, a real window opens
    const auto folder = std::filesystem::path(testing::TempDir()) / ("lantern-lane-run-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    {
        Recorder recorder((folder / "touches").string(), "started with \n this");
        for (int i = 0; i < 24; ++i) {
            FrameRecord frame{i == 12 ? 3 * FRAME : FRAME, {}}; // one frame took long
            if (i == 5) frame.inputs = {{Input::Kind::DOWN, 0, {320.25f, 240}}, {Input::Kind::UP, 0, {321, 240}}};
            if (i == 8)
                frame.inputs = {{Input::Kind::PAUSE},
                                {Input::Kind::RESUME},
                                {Input::Kind::TEXT, 0, {}, "a b\n"},
                                {Input::Kind::TIME, 0, {}, "639 0"}};
            recorder.add(frame);
        }
    }
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(folder / "touches").permissions(), perms::owner_read | perms::owner_write);
    const auto recording = Recording::read((folder / "touches").string());
    ASSERT_TRUE(recording);
    EXPECT_EQ(recording->start, "started with \n this");
    ASSERT_EQ(recording->frames.size(), 24u);
    EXPECT_EQ(recording->frames[5].inputs[0].position, (Vec2{320.25f, 240}));
    EXPECT_EQ(recording->frames[8].inputs[2].text, "a b\n");
    EXPECT_EQ(recording->frames[8].inputs[3].text, "639 0");

    const std::string window = play(RunPlan::Kind::WINDOW, *recording, folder / "window.png");
    const std::string picture = play(RunPlan::Kind::PICTURE, *recording, folder / "picture.png");
    EXPECT_GT(window.size(), 10'000u);
    EXPECT_TRUE(window == picture);
    std::filesystem::remove_all(folder);
}

TEST(Run, ARecordingCantHoldItsWindowOpen) {
    const std::string path = testing::TempDir() + "endless-" + std::to_string(getpid());
    std::ofstream(path) << "recorded touches 1 \n0.03\ninf\n0.03\n";
    const auto recording = Recording::read(path);
    ASSERT_TRUE(recording);
    EXPECT_EQ(recording->frames.size(), 1u);
    std::filesystem::remove(path);
}

TEST(Run, PicturesOfAWindowThatWasEnlargedAreWhole) {
    registerEngine();
    const std::string picture = testing::TempDir() + "enlarged-" + std::to_string(getpid()) + ".png";
    const auto draw = [&](Vec2 firstSize) {
        HeadlessApp app({.screen = firstSize});
        Object::create("Main Camera").add<Camera>().background = {1, 1, 1, 1};
        const FrameRecord enlarged{FRAME, {{Input::Kind::SIZE, 0, {600, 500}}}};
        RunPlan plan{.kind = RunPlan::Kind::PICTURE,
                     .title = "",
                     .scene = "",
                     .picture = picture,
                     .record = "",
                     .recordStart = "",
                     .replay = Recording{"", {enlarged}}};
        EXPECT_EQ(run(app, std::move(plan)), 0);
        return bytesOf(picture);
    };
    EXPECT_TRUE(draw({300, 200}) == draw({600, 500}));
    std::filesystem::remove(picture);
}

// A red square of 200 pixels cut to a circle, its right half not filled.
TEST(Run, PicturesAreCutToAShapeAndFilled) {
    registerEngine();
    HeadlessApp app;
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    ASSERT_TRUE(screen);
    Object::create("Main Camera").add<Camera>().background = {0, 0, 0, 1};
    Object& canvas = Object::create("UI");
    canvas.add<Canvas>();
    Object& window = Object::create("window", &canvas);
    const float unit = 1 / Canvas::scale();
    window.add<Rect>().sizeDelta = Vec2{200, 200} * unit;
    window.add<ClipArea>().shape = resources::picture("View/Textures/UI/Masks/round");
    Sprite& sprite = window.add<Sprite>();
    sprite.colour = {1, 0, 0, 1};
    const auto red = [&](int x, int y) { // from the middle
        const PagePixels seen = screen->picture();
        return int{seen.bytes[static_cast<std::size_t>(4 * ((seen.height / 2 + y) * seen.width + seen.width / 2 + x))]};
    };
    app.draw = [&] { screen->draw(); };
    app.step(FRAME);
    for (const auto& [x, y] : {std::pair(0, 0), {95, 0}, {-95, 0}, {0, 95}, {66, 66}, {-66, -66}}) EXPECT_EQ(red(x, y), 255) << x;
    for (const auto& [x, y] : {std::pair(75, 75), {-75, 75}, {103, 0}}) EXPECT_EQ(red(x, y), 0) << x;
    sprite.filled = .5f;
    app.step(FRAME);
    EXPECT_EQ(red(-5, 0), 255);
    EXPECT_EQ(red(5, 0), 0);
    app.draw = nullptr;
}

// Phones may halt a game as soon as they have told it, and end it there.
TEST(Run, AGameThatLeavesTheScreenIsSavedBeforeItLooksForMore) {
    registerEngine();
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    HeadlessApp app({.screen = {640, 480}});
    bool wasPaused = false;
    pauseFor(FRAME).onComplete([&] {
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = SDL_WINDOWEVENT_MINIMIZED;
        SDL_PushEvent(&event);
        wasPaused = app.isPaused();
        event.type = SDL_QUIT;
        SDL_PushEvent(&event);
    });
    EXPECT_EQ(run(app, {.title = "", .scene = "", .picture = "", .record = "", .recordStart = "", .replay = {}}), 0);
    EXPECT_TRUE(wasPaused);
}

// No event tells that the computer slept, nor that a dark display took hardly any pictures. Short stalls are part of playing.
TEST(Run, AGameHearsHowLongNobodySawIt) {
    struct Stalls {
        int count, apart; // frames from one to the next
        std::chrono::milliseconds length;
        int missed, told; // seconds: in each, in all
    };
    struct Absence : Component {
        App* app = nullptr;
        const Stalls* stalls = nullptr;
        int frame = 0;
        std::vector<std::int64_t> moments; // Unix time whenever the game leaves or comes back
        void update(float) override {
            if (++frame % stalls->apart != 0 || frame > stalls->count * stalls->apart) return;
            std::this_thread::sleep_for(stalls->length);
            app->setCalendar(engine().clock.utcTicks() - stalls->missed * std::int64_t{10'000'000});
        }
        void paused(bool isPaused) override {
            moments.push_back(engine().clock.unixTime());
            if (!isPaused) quit();
        }
        static void quit() {
            SDL_Event event{.type = SDL_QUIT};
            SDL_PushEvent(&event);
        }
    };
    registerEngine();
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    constexpr std::chrono::milliseconds DROPPING{400};
    for (const Stalls& stalls : {Stalls{1, 1, {}, 8 * 3600, 8 * 3600}, {3, 1, DROPPING, 4, 12}, {3, 5, DROPPING, 4, 0}}) {
        SCOPED_TRACE(stalls.told);
        HeadlessApp app({.screen = {640, 480}});
        Absence& absence = Object::create("absence").add<Absence>();
        absence.app = &app;
        absence.stalls = &stalls;
        pauseFor(2).onComplete(Absence::quit);
        EXPECT_EQ(run(app, {.title = "", .scene = "", .picture = "", .record = "", .recordStart = "", .replay = {}}), 0);
        ASSERT_FALSE(absence.moments.empty());
        EXPECT_NEAR(static_cast<double>(absence.moments.back() - absence.moments.front()), stalls.told, 3);
        EXPECT_NEAR(static_cast<double>(absence.moments.back()), static_cast<double>(std::time(nullptr)), 3);
    }
}

TEST(Run, AnOpenGameLetsTheComputerLockItself) {
    registerEngine();
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    fittingWindow({640, 480}); // asks for the display first
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    const HeadlessApp app;
    const auto screen = Screen::open(Screen::Kind::WINDOW, "");
    ASSERT_TRUE(screen);
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
}

TEST(Run, PicturesAndLettersComeBackWhenTheGraphicsCardHasLostThem) {
    registerEngine();
    HeadlessApp app({.screen = {640, 480}});
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    ASSERT_TRUE(screen);
    Object::create("Main Camera").add<Camera>();
    Object& canvas = Object::create("UI");
    canvas.add<Rect>();
    canvas.add<Canvas>();
    instantiate("Prefabs/UI/Button", &canvas)->find<Text>()->text = "Play";
    const auto draw = [&] {
        app.step(FRAME);
        screen->draw();
        screen->show(); // what comes after it is drawn anew
        return screen->picture().bytes;
    };
    draw();
    const auto before = draw();
    const auto lose = reinterpret_cast<void (*)(int, const unsigned*)>(SDL_GL_GetProcAddress("glDeleteTextures"));
    for (unsigned texture = 1; texture < 100; ++texture) lose(1, &texture);
    SDL_Event event{.type = SDL_RENDER_DEVICE_RESET};
    SDL_PushEvent(&event);
    screen->poll();
    screen->drawBetween(.5f);
    EXPECT_FALSE(screen->show()) << "an empty picture";
    EXPECT_TRUE(draw() == before);
}

// In a window; everywhere else scenes change at once.
TEST(Run, ASceneBeginsWhenItsPagesAreThereAndTheOthersGo) {
    registerEngine();
    HeadlessApp app({.screen = {2048, 1536}});
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    ASSERT_TRUE(screen);
    app.draw = [&] { screen->draw(); };
    const auto bytesOf = [](const char* name) {
        std::size_t all = 0;
        for (const int page : pages::named(name)) all += pages::bytes(page);
        return all;
    };
    const auto arrive = [&](const char* name) { // in how many frames
        for (int frames = 0;; ++frames) {
            if (scene::name() == name || frames == 10'000) return frames;
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // pages are read by another thread
            if (screen->fetchPages() && scene::isEnding()) take({Input::Kind::LOADED});
            app.step(FRAME);
        }
    };
    take({Input::Kind::LOADING});
    scene::load("First");
    EXPECT_EQ(arrive("First"), 1);

    scene::addPage("ui/lobby");
    scene::addPage("board");
    scene::load("Second");
    app.step(FRAME);
    EXPECT_EQ(scene::name(), "First");
    EXPECT_GT(arrive("Second"), 0);
    EXPECT_EQ(screen->pageBytes(), bytesOf("ui/lobby") + bytesOf("board"));

    Object::create("Main Camera").add<Camera>();
    Object::create("seen until it goes").add<Sprite>().picture = resources::picture("View/Textures/UI/lobby");
    app.step(FRAME);
    scene::addPage("board");
    scene::addPage("ui/preloader");
    scene::load("Third");
    arrive("Third");
    for (int frame = 0; frame < 30; ++frame) {
        app.step(FRAME);
        screen->fetchPages();
    }
    EXPECT_EQ(screen->pageBytes(), bytesOf("ui/preloader") + bytesOf("board"));
    app.draw = nullptr;
}

TEST(Run, WhatWasSeenPassesIntoANewBeginning) {
    registerEngine();
    HeadlessApp app({.screen = {40, 30}});
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    ASSERT_TRUE(screen);
    app.draw = [&] { screen->draw(); };
    scene::load("Only");
    app.step(FRAME);
    Camera& camera = Object::create("Main Camera").add<Camera>();
    const auto light = [&](float white) {
        camera.background = {white, white, white, 1};
        app.step(FRAME);
        return int{screen->picture().bytes[0]};
    };
    for (int frame = 0; frame < 30; ++frame) light(1);
    EXPECT_EQ(light(0), 0) << "the same attempt goes on";
    EXPECT_EQ(light(1), 255);
    scene::beginAnew();
    EXPECT_GT(light(0), 200);
    for (int frame = 0; frame < 3; ++frame) light(0);
    EXPECT_NEAR(light(0), 128, 30);
    for (int frame = 0; frame < 10; ++frame) light(0);
    EXPECT_EQ(light(0), 0);
    app.draw = nullptr;
}

// White squares of 20 pixels on black, each in a row of its own, halfway between two frames.
TEST(Run, ThingsAreOnTheirWayBetweenTwoFrames) {
    registerEngine();
    HeadlessApp app({.screen = {400, 300}});
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    ASSERT_TRUE(screen);
    Camera& camera = Object::create("Main Camera").add<Camera>();
    camera.background = {0, 0, 0, 1};
    camera.size = 150; // a unit is a pixel
    const auto square = [](int row, Object* parent = nullptr) -> Object& {
        Object& one = Object::create("square", parent);
        one.setPosition({-100, 140.f - 30 * row, 0});
        one.add<Sprite>().size = {20, 20};
        return one;
    };
    const auto leftOf = [&](int row) { // where it begins, from the middle of the picture; none: -200
        const PagePixels seen = screen->picture();
        for (int x = 0; x < seen.width; ++x)
            if (seen.bytes[static_cast<std::size_t>(4 * ((10 + 30 * row) * seen.width + x))] > 127)
                return x - seen.width / 2 + 10;
        return -200;
    };
    Object& nest = Object::create("nest");
    Object& moved = square(0);
    Object& landed = square(1);   // on another object
    Object& leapt = square(2);    // put elsewhere
    Object& pooled = square(3);   // used twice in one frame
    Object& window = square(4);   // moves with what is seen through it
    Object& stranger = square(5); // wasn't there before
    Object& coming = square(6);   // from beyond the edge
    Object& flung = square(7);    // from far beyond it
    window.get<Sprite>()->setEnabled(false);
    const Vec3 place = window.position();
    window.add<Rect>().sizeDelta = {20, 20};
    window.setPosition(place);
    window.add<ClipArea>().shape = resources::picture("View/Textures/UI/Masks/round");
    square(4, &window).get<Sprite>()->size = {400, 20};
    stranger.setActive(false);
    coming.setPosition(coming.position() - Vec3{130, 0, 0});
    flung.setPosition(flung.position() - Vec3{300, 0, 0});

    app.draw = [&] { screen->draw(); };
    app.step(FRAME);
    app.step(FRAME); // all stands still
    for (Object* one : {&moved, &landed, &leapt, &pooled, &window, &stranger, &coming})
        one->setPosition(one->position() + Vec3{80, 0, 0});
    flung.setPosition(flung.position() + Vec3{360, 0, 0});
    landed.setParent(&nest, Keep::WORLD);
    leapt.leap();
    pooled.setActive(false);
    pooled.setActive(true);
    stranger.setActive(true);
    app.step(FRAME);
    for (int row = 0; row < 6; ++row) EXPECT_EQ(leftOf(row), -20) << row;
    for (const float share : {.25f, .5f}) {
        screen->drawBetween(share);
        for (const int row : {0, 1, 4}) EXPECT_EQ(leftOf(row), -100 + static_cast<int>(80 * share)) << row;
        for (const int row : {2, 3, 5}) EXPECT_EQ(leftOf(row), -20) << row;
    }
    EXPECT_EQ(leftOf(6), -190);
    screen->drawBetween(.75f);
    EXPECT_EQ(leftOf(7), -130);
    app.draw = nullptr;
}

TEST(Run, ANewDigitHasItsOwnWidthAtOnce) {
    registerEngine();
    HeadlessApp app({.screen = {400, 300}});
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    ASSERT_TRUE(screen);
    Text& text = Object::create("text").add<Text>();
    text.size = 400;
    text.text = "1";
    app.draw = [&] { screen->draw(); };
    app.step(FRAME);
    text.text = "8";
    app.step(FRAME);
    const PagePixels whole = screen->picture();
    screen->drawBetween(.5f);
    EXPECT_TRUE(screen->picture().bytes == whole.bytes);
    app.draw = nullptr;
}

TEST(Run, WhatAClipAreaShowsStaysWhenOthersComeAndGo) { // as the rows of a thrown list do
    registerEngine();
    HeadlessApp app({.screen = {400, 300}});
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    ASSERT_TRUE(screen);
    Camera& camera = Object::create("Main Camera").add<Camera>();
    camera.background = {0, 0, 0, 1};
    camera.size = 150; // a unit is a pixel
    std::vector<Object*> rows;
    for (const float y : {100.f, 0.f, -100.f}) {
        Object& row = *rows.emplace_back(&Object::create("row"));
        row.setPosition({0, y, 0});
        row.add<Rect>().sizeDelta = {20, 20};
        row.setPosition({0, y, 0});
        row.add<ClipArea>();
        Object::create("square", &row).add<Sprite>().size = {40, 40};
    }
    rows[2]->setActive(false);
    app.draw = [&] { screen->draw(); };
    app.step(FRAME);
    rows[0]->setActive(false);
    rows[2]->setActive(true);
    rows[1]->setPosition({30, 0, 0});
    app.step(FRAME);
    screen->drawBetween(.5f);
    const PagePixels seen = screen->picture();
    for (const auto& [x, isLit] : {std::pair(4, false), {8, true}, {22, true}, {27, false}})
        EXPECT_EQ(seen.bytes[static_cast<std::size_t>(4 * (150 * seen.width + 200 + x))] > 127, isLit) << x;
    app.draw = nullptr;
}

TEST(Run, APictureThatLooksLikeTheLastOneIsNotDrawn) {
    registerEngine();
    HeadlessApp app({.screen = {400, 300}});
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    ASSERT_TRUE(screen);
    app.draw = [&] { screen->draw(.5f); };
    Object& piece = Object::create("piece");
    piece.add<Sprite>().size = {1, 1};
    Object& unseen = Object::create("unseen");
    unseen.add<Sprite>().size = {1, 1};
    const auto isNew = [&] {
        unseen.setPosition(unseen.position() + Vec3{100, 0, 0});
        app.step(FRAME);
        return screen->show();
    };
    for (int i = 0; i < 3; ++i) isNew();
    EXPECT_FALSE(isNew());
    const PagePixels before = screen->picture();
    piece.setPosition({1, 0, 0});
    EXPECT_TRUE(isNew()) << "on its way";
    EXPECT_TRUE(isNew()) << "there";
    EXPECT_FALSE(isNew());
    EXPECT_NE(screen->picture().bytes, before.bytes);
    piece.setPosition({});
    isNew(), isNew();
    EXPECT_FALSE(isNew());
    EXPECT_EQ(screen->picture().bytes, before.bytes) << "a picture can be read though it wasn't drawn again";
    for (const auto& [way, isSoft] : {std::pair(.01f, false), {.3f, true}}) { // where it is on its way can't be seen
        piece.get<Sprite>()->soft = isSoft;
        for (int i = 0; i < 3; ++i) {
            piece.setPosition(piece.position() + Vec3{way, 0, 0});
            EXPECT_TRUE(isNew());
            screen->drawBetween(1);
            EXPECT_FALSE(screen->show()) << way;
        }
    }
    app.draw = nullptr;
}

TEST(Run, AScreenOfOnePageAndOneFontTakesFewDrawCalls) {
    registerEngine();
    HeadlessApp app;
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    ASSERT_TRUE(screen);
    app.draw = [&] { screen->draw(); };
    Object& canvas = Object::create("UI");
    canvas.add<Canvas>();
    Object& panel = *instantiate("Prefabs/UI/Panel", &canvas);
    panel.get<Rect>()->sizeDelta = {1900, 1300};
    Object& list = Object::create("list", &panel);
    list.add<Rect>().sizeDelta = {1800, 0};
    Grid& grid = list.add<Grid>();
    grid.columns = 6;
    grid.cellSize = {280, 100};
    grid.gap = {10, 10};
    for (int i = 0; i < 60; ++i) instantiate("Prefabs/UI/Button", &list); // a picture and a text each
    app.step(FRAME);
    EXPECT_LE(screen->drawCalls(), 10);
    EXPECT_GE(screen->drawCalls(), 2);
    app.draw = nullptr;
}

TEST(Run, AStillPictureIsDrawnAgainWhereItsBlackEdgesChange) {
    registerEngine();
    HeadlessApp app({.screen = {1500, 500}});
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    ASSERT_TRUE(screen);
    Object::create("Main Camera").add<Camera>().background = {1, 1, 1, 1};
    app.draw = [&] { screen->draw(); };
    app.step(FRAME);
    EXPECT_TRUE(screen->show());
    const auto isLit = [&](int x) {
        const PagePixels seen = screen->picture();
        return seen.bytes[static_cast<std::size_t>(4 * (100 * seen.width + x))] > 127;
    };
    screen->resize({1700, 500});
    screen->poll();
    screen->drawBetween(1); // before the game hears of it
    EXPECT_TRUE(screen->show());
    take({Input::Kind::SIZE, 0, {1700, 500}});
    app.step(FRAME);
    EXPECT_TRUE(screen->show());
    EXPECT_FALSE(isLit(250));
    EXPECT_TRUE(isLit(1400));
    app.draw = nullptr;
}
