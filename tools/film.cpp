/*
 * Turns a running level into numbered pictures and a list of its sounds. The constructor hooks
 * into the game's drawing and into the start of sounds, and both hooks do nothing while no name is
 * set. begin() sets the name and the zero of time; each drawn frame then writes the pictures that
 * have fallen due, until cut() clears the name.
 */
#include "film.h"

#include "app/options.h"
#include "engine/audio.h"
#include "engine/frame.h"
#include "engine/screen.h"
#include "engine/sound.h"
#include "engine/text.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

Film::Film(App& game, std::string folder, int picturesASecond)
    : game(game), folder(std::move(folder)), picturesASecond(picturesASecond), screen(Screen::open(Screen::Kind::PICTURE, "")) {
    if (!screen) throw BadOption{"Nothing can be drawn here: OpenGL ES 2 is needed, from a driver or Mesa."};
    std::error_code error;
    std::filesystem::create_directories(this->folder, error);
    if (error) throw BadOption{concat("The folder ", this->folder, " can't be made.")};
    game.draw = [this] { draw(); };
    listener = AudioPlayer::anyBegan.add([this](const Sound& sound) {
        if (name.empty()) return;
        char seconds[16];
        std::snprintf(seconds, sizeof seconds, "%06.3f ", time());
        sounds << seconds << std::filesystem::path(sound.file).stem().string() << '\n';
    });
}

Film::~Film() {
    // Both hooks hold this object, so they have to go before it does.
    AudioPlayer::anyBegan.remove(listener);
    game.draw = nullptr;
}

void Film::begin(const std::string& title) {
    // open() would fail on a stream that is still open.
    cut();
    name = title, begun = engine().clock.time, written = 0;
    sounds.open(concat(folder, '/', name, "-sounds.txt"));
}

void Film::cut() {
    name.clear();
    sounds.close();
}

double Film::time() const { return engine().clock.time - begun; }

void Film::draw() {
    if (name.empty()) return;
    screen->draw();
    const auto left = [this] { return time() - (written + 1.) / picturesASecond; }; // from the next picture to this frame
    while (left() > -TIME_TOLERANCE) {
        // With a frameTime of 0.1 and 0.025 left this is 0.75; max keeps it from passing 1 within
        // the tolerance.
        screen->drawBetween(static_cast<float>(1 - std::max(0., left()) / engine().clock.frameTime));
        write();
    }
    screen->show();
}

void Film::write() {
    char seconds[16];
    // Counted up first: at 10 a second the first picture is 00.100, and there is none for 0.
    std::snprintf(seconds, sizeof seconds, "%06.3f", static_cast<double>(++written) / picturesASecond);
    const std::string file = concat(folder, '/', name, '-', seconds, ".png");
    if (!writePng(file, screen->picture())) throw BadOption{concat("The picture can't be written to ", file, '.')};
}
