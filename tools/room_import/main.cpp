// Sets up a room to furnish as its artists export it.
//
//     room-import LAYOUT.json TEMPLATE.json

#include "layout.h"

#include <filesystem>
#include <fstream>
#include <iostream>

namespace fs = std::filesystem;

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "usage: room-import LAYOUT.json TEMPLATE.json\n";
        return 2;
    }
    try {
        const fs::path to = arguments[2];
        const std::string room = roomTemplate(SceneDataConfig::InitializeConfigFromData(arguments[1]));
        fs::create_directories(fs::absolute(to).parent_path());
        if (!(std::ofstream(to, std::ios::binary) << room).flush()) throw std::runtime_error(to.string() + " can't be written");
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
