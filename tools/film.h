// Writes what a played level shows and lets be heard, one picture after the other.
#pragma once

#include "engine/app.h"
#include "engine/event.h"

#include <fstream>
#include <memory>
#include <string>

class Screen;
class Sound;

class Film {
public:
    Film(App& game, std::string folder, int picturesASecond); // throws BadOption where nothing can be drawn or written
    ~Film();
    void begin(const std::string& name); // pictures FOLDER/NAME-SECONDS.png, sounds FOLDER/NAME-sounds.txt
    void cut();

private:
    void draw();
    double time() const; // since it began
    void write();

    App& game;
    const std::string folder;
    const int picturesASecond;
    std::unique_ptr<Screen> screen;
    Listener listener;
    std::string name; // none: nothing is filmed now
    std::ofstream sounds;
    double begun = 0;
    int written = 0;
};
