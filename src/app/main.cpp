/*
 * Starts a run from the command line: it gathers what the run begins with, makes the device's
 * services, the app and the session, opens a scene and hands over to the run loop. In a replay the
 * recorded beginning replaces the one made from the options, before anything is built on it. A
 * BadOption thrown on the way ends in main as one sentence and the exit code 2.
 */
#include "app/options.h"
#include "app/registration.h"
#include "app/run_start.h"
#include "app/show.h"
#include "core/application_constants.h"
#include "core/session.h"
#include "engine/app.h"
#include "engine/audio.h"
#include "engine/binary.h"
#include "engine/desktop.h"
#include "engine/fail.h"
#include "engine/json.h"
#include "engine/object.h"
#include "engine/resources.h"
#include "engine/run.h"
#include "engine/scripted.h"

#include <cstdlib>
#include <cstring>
#include <iostream>

namespace {

constexpr Vec2 SIZE{1366, 1024};
constexpr std::string_view FIRST_SCENE = ApplicationConstants::LOBBY_SCENE_KEY,
                           LEVEL_SCENE = ApplicationConstants::GAME_SCENE_KEY;
constexpr int WRONG_OPTIONS = 2;

std::uint32_t anySeed() {
    std::uint32_t seed = 0;
    const std::string bytes = strongRandom(sizeof seed);
    std::memcpy(&seed, bytes.data(), sizeof seed);
    return seed;
}

std::unique_ptr<Files> filesFor(const Options& options) {
    // Tested before the data folder, so a chosen level keeps its files in memory even if --data is
    // given as well.
    if (!options.level.empty()) return std::make_unique<MemoryFiles>();
    return options.data.empty() ? userFiles() : desktopFiles(options.data, options.data + "/cache");
}

// What the network says can't be recorded, and a level or a picture must not depend on who else is online.
DesktopServices::Network networkFor(const Options& options) {
    using Network = DesktopServices::Network;
    const bool isRealTime = options.picture.empty() && options.replay.empty();
    // A named server is used in any case, but in steps when a picture or a replay doesn't run in
    // real time. Without one the network is on only in plain play: a picture, a replay, a
    // recording or a chosen level each turn it off.
    if (!options.server.empty()) return isRealTime ? Network::ON : Network::STEPPED;
    return isRealTime && options.record.empty() && options.level.empty() ? Network::ON : Network::OFF;
}

void openFirstScene(RunStart& start) {
    // A single template goes before a scene: if both are named, the scene isn't opened.
    if (!start.show.empty()) {
        if (!showAlone(start.show)) throw BadOption{"There is no template " + start.show + "."};
        return;
    }
    // The default is written back into start, because the plan and the recording take the scene's
    // name from there later.
    if (start.scene.empty()) start.scene = start.level ? LEVEL_SCENE : FIRST_SCENE;
    if (!resources::text("Scenes/" + start.scene)) throw BadOption{"There is no scene " + start.scene + "."};
    scene::load(start.scene);
}

int play(const Options& options) {
    // A replay begins with what the recorded run began with.
    RunStart start;
    start.scene = options.scene, start.show = options.show;
    if (!options.level.empty()) start.level = readLevelChoice(options.level);
    start.seed = options.seed ? *options.seed : anySeed();
    start.time = timeOfDay();
    std::optional<Recording> replay;
    if (!options.replay.empty()) {
        replay = Recording::read(options.replay);
        // Reads over the scene, seed and time set above, so that the recorded ones count.
        if (!replay || readJson(replay->start, start)) throw BadOption{options.replay + " is no recording of touches."};
    }

    const bool isRepeatable = replay || !options.record.empty();
    if (!options.server.empty()) EnvironmentLinks::useServer(options.server);
    const std::string account = ApplicationConstants::ENV == Environment::LOCAL ? "developer" : ""; // of all, to try linking
    std::unique_ptr<Files> files = replay ? start.files() : filesFor(options);
    const bool isPlayed = !replay && options.level.empty() && options.picture.empty(); // a picture is soon done
    // Two games in one folder would write over each other's progress. It is claimed before the
    // services are made, as files is moved into them.
    if (isPlayed && !claimFolder(files->dataFolder)) {
        std::cerr << "The game is open already. With --data another one keeps its own progress.\n";
        return EXIT_FAILURE;
    }
    DesktopServices desktop(std::move(files), networkFor(options), account);
    const Services services = desktop.services();
    Device& device = services.device;
    device.appVersion = ApplicationConstants::BUILD_NUMBER;
    if (!options.data.empty()) device.id = identifierFor(options.data);
    // Follows the lines that set up the device, so that what the recording brings has the last
    // word.
    if (replay) start.restore(device);
    // A size from the options wins, even in a replay. Otherwise a replay keeps the screen it has,
    // a picture gets 1366 by 1024 and a window what fits.
    if (options.size || !replay)
        device.screen = device.safeSize = options.size ? *options.size : options.picture.empty() ? fittingWindow(SIZE) : SIZE;

    App app(services, {start.seed, device.screen});
    // The app's calendar starts from start.time and not from the clock, so a replay begins at the
    // recorded time.
    app.setCalendar(start.time.utcTicks, start.time.localOffset);
    // Kept before the session exists, so that the recording holds the state from before the game
    // changes any of it.
    if (isRepeatable && !replay) start.keep(services);
    registerGame();
    GameSession::createInstance();
    if (start.level) startWithLevel(*start.level);
    openFirstScene(start);

    RunPlan plan;
    plan.kind = options.picture.empty() ? RunPlan::Kind::WINDOW : RunPlan::Kind::PICTURE;
    plan.title = ApplicationConstants::PRODUCT_NAME;
    plan.scene = start.scene;
    plan.picture = options.picture, plan.moments = options.moments, plan.taps = options.taps;
    // Written only now, when start also holds the scene that was opened and what keep has added.
    plan.record = options.record, plan.recordStart = writeJson(start);
    plan.replay = std::move(replay);
    // A picture needs no sound, so only a window opens it.
    if (plan.kind == RunPlan::Kind::WINDOW) audio::open();
    const int status = run(app, std::move(plan));
    audio::close();
    return status;
}

}

int main(int count, char** words) {
    try {
        const Options options = readOptions({words + 1, words + count});
        // Answered before the data is looked for, so help is there even without it.
        if (options.wantsHelp) {
            std::cout << ApplicationConstants::PRODUCT_NAME << '\n' << OPTIONS_HELP;
            return EXIT_SUCCESS;
        }
        if (!resources::areThere()) {
            std::cerr << "The folder " << resources::folder() << " with the game's data is missing: ./play builds it.\n";
            return EXIT_FAILURE;
        }
        endAtFaults();
        return play(options);
    } catch (const BadOption& wrong) {
        std::cerr << wrong.sentence << '\n';
        return WRONG_OPTIONS;
    }
}
