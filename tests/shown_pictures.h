// What a test looks at, as pictures for people: in the folder that PICTURES names, if it does.
#pragma once

#include "engine/screen.h"
#include "engine/text.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string_view>

class ShownPictures {
public:
    void draw(std::string_view name) {
        const char* folder = std::getenv("PICTURES");
        if (!folder) return;
        if (!screen) screen = Screen::open(Screen::Kind::PICTURE, "");
        ASSERT_TRUE(screen);
        screen->draw();
        std::filesystem::create_directories(folder);
        EXPECT_TRUE(writePng(concat(folder, '/', name, ".png"), screen->picture()));
        screen->show();
    }
    void close() { screen.reset(); } // before the game that it shows ends

private:
    std::unique_ptr<Screen> screen;
};
