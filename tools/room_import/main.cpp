// Brings a room that its artists have exported into the game.
//
//     room-import pictures FOLDER art/rooms/room_N [PIVOTS.txt]   copies its drawings, and prints their lines for art/pictures.txt
//     room-import LAYOUT.json TEMPLATE.json                       sets it up; the build does this for each art/rooms/room_N

#include "files.h"
#include "layout.h"
#include "pictures.h"

#include <iostream>

namespace fs = std::filesystem;

namespace {

void takePictures(const std::vector<std::string>& words) {
    PivotPointsConfig pivots;
    if (words.size() > 3) pivots.InitializeConfigFromData(readFile(words[3]));
    std::cout << ImportTexturesToProject(words[1], words[2], pivots);
}

void setUp(const std::string& layout, const fs::path& to) {
    const std::string room = roomTemplate(SceneDataConfig::InitializeConfigFromData(layout));
    fs::create_directories(fs::absolute(to).parent_path());
    writeFile(to, room);
}

}

int main(int count, char** arguments) {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    const bool arePictures = !words.empty() && words[0] == "pictures";
    if (arePictures ? words.size() < 3 || words.size() > 4 : words.size() != 2) {
        std::cerr << "usage: room-import pictures FOLDER ART_FOLDER [PIVOTS.txt], or room-import LAYOUT.json TEMPLATE.json\n";
        return 2;
    }
    try {
        arePictures ? takePictures(words) : setUp(words[0], words[1]);
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
