// Lists as long as they get: 300 players scrolled by a finger's width a frame, and one more in a list of 200.
#include "thread_seconds.h"

#include "app/registration.h"
#include "engine/engine.h"
#include "engine/headless.h"
#include "engine/screen.h"
#include "ui/binding/bind_list.h"

#include <benchmark/benchmark.h>

namespace {
constexpr float FRAME = 1 / 30.f;

// Builds a scene with a camera, a canvas and a scrolled list, and keeps hold of what the
// benchmarks change: the players behind the rows and the view that scrolls them. A HeadlessApp is
// made before it in both benchmarks.
class Players {
public:
    explicit Players(int count) {
        // A static local is initialised once in a process, so the game is registered a single time
        // however many Players are built.
        static const bool isRegistered = (registerGame(), true);
        static_cast<void>(isRegistered);
        Object::create("Main Camera").add<Camera>();
        Object& canvas = Object::create("UI");
        canvas.add<Canvas>();
        Object& view = Object::create("View", &canvas);
        view.add<Rect>().sizeDelta = {1300, 1200};
        scroll = &view.add<ScrollView>();
        Object& rows = Object::create("Rows", &view);
        rows.add<Rect>().pivot = {.5f, 1};
        rows.add<Grid>().cellSize = {1290, 0};
        BindList& list = rows.add<BindList>();
        list.key = "players";
        list.itemPrefab = "Prefabs/Gallery/Player";

        // Collected first and added in one go, before the list is given to the model: filling it
        // isn't a series of single changes.
        std::vector<ObservableList::Item> all;
        while (static_cast<int>(all.size()) < count) all.push_back(player());
        players->AddRange(all);
        DataBindContext& model = Object::create("Session").add<GameModel>().getRootContext();
        model.setUIRoot(&canvas);
        // The key has to be the one in list.key above, by which the rows find their players.
        model.set("players", players);
    }
    static ObservableList::Item player() {
        const auto made = std::make_shared<DataContext>();
        made->set("name", "Ann O'Neill");
        made->set("level", 7);
        made->set("progress", .4);
        made->set("portrait", resources::picture("View/Textures/UI/player_1"));
        made->set("isFound", true);
        return made;
    }
    // The pointer is const but the list isn't, so one_more_row can add to it through a const
    // Players.
    const std::shared_ptr<ObservableList> players = std::make_shared<ObservableList>();
    ScrollView* scroll = nullptr;
};

void frame_of_long_list(benchmark::State& state) {
    HeadlessApp app;
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    if (!screen) return state.SkipWithError("nothing can be drawn here");
    app.draw = [&] { screen->draw(); };
    const Players list(300);
    for (int i = 0; i < 30; ++i) { // pages of pictures are read
        app.step(FRAME);
        screen->show();
    }
    float place = 1;
    double drawCalls = 0;
    for (auto _ : state) {
        // The assignment inside the call keeps the place for the next frame. It goes down from 1
        // by .002 a frame and starts again at 1 once below .01, so one pass takes about 500
        // frames.
        list.scroll->setPlace({0, place = place < .01f ? 1 : place - .002f});
        const double begin = threadSeconds();
        app.step(FRAME);
        state.SetIterationTime(threadSeconds() - begin);
        screen->show();
        // Summed over the frames and averaged at the end, as the number may change with the rows
        // in view.
        drawCalls += screen->drawCalls();
    }
    state.counters["drawCalls"] = benchmark::Counter(drawCalls, benchmark::Counter::kAvgIterations);
    app.draw = nullptr;
}
BENCHMARK(frame_of_long_list)->UseManualTime()->Unit(benchmark::kMicrosecond);

// Nothing is drawn here: the time is that of adding the row and of the step that follows.
void one_more_row(benchmark::State& state) {
    HeadlessApp app;
    const Players list(200);
    app.step(FRAME);
    for (auto _ : state) {
        const auto item = Players::player();
        const double begin = threadSeconds();
        list.players->Add(item);
        app.step(FRAME);
        state.SetIterationTime(threadSeconds() - begin);
        // Outside the measured time: it brings the list back to 200 players, and the step lets the
        // scene follow, so each round starts from the same state.
        list.players->Remove(item);
        app.step(FRAME);
    }
}
BENCHMARK(one_more_row)->UseManualTime()->Unit(benchmark::kMicrosecond);
}
