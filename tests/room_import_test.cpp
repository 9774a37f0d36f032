#include "engine/json.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

class RoomImportTest : public testing::Test {
protected:
    ~RoomImportTest() override { fs::remove_all(folder); }
    std::string placed(const std::string& picture) const { // as the game gets to see it
        fs::create_directories(folder);
        std::ofstream(folder / "layout.json") << R"({ "roomId": "7", "assets": [{ "assetId": 700, )" << picture << " }] }";
        const std::string program = fs::read_symlink("/proc/self/exe").parent_path() / "room-import", at = folder.string();
        if (std::system(("'" + program + "' " + at + "/layout.json " + at + "/7.json 2> " + at + "/told").c_str()) != 0)
            return "refused";
        std::ifstream file(folder / "7.json");
        const std::string room{std::istreambuf_iterator<char>(file), {}};
        const JsonDocument document(room);
        const auto pictures = document.root().find("children");
        return pictures ? std::string(pictures->begin()->source()) : "";
    }
    bool run(const std::string& words) const { // in the folder; what it says lies in "told"
        const std::string program = fs::read_symlink("/proc/self/exe").parent_path() / "room-import";
        return std::system(("cd " + folder.string() + " && '" + program + "' " + words + " > told 2>&1").c_str()) == 0;
    }
    std::string text(const std::string& name) const {
        std::ifstream file(folder / name);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    const fs::path folder = fs::temp_directory_path() / ("room-import-" + std::to_string(getpid()));
};

struct Case {
    const char *picture, *expected;
};

}

TEST_F(RoomImportTest, APictureLiesWhereItWasExported) {
    setenv("LC_ALL", "de_DE.UTF-8", 1); // where a comma is the decimal sign
    for (
        const auto& [picture, expected] : {
            Case{R"("transformation": "0.5,0,90,0,250,-120", "layer": 4, "zIndex": 7)",
                 R"("position":[2.5,-1.2,-0.07],"angle":90,"scale":[0.6115,0.6115],"Sprite":{"picture":"Textures/700","order":7,)"
                 R"("enabled":false})"},
            {R"("transformation": "-0.5,0,0,0,0,0")", R"("scale":[-0.6115,0.6115])"},
            {R"("transformation": "1,0,0,0,0,0", "layer": 9, "subtype": "carpet_object")", R"("order":2,)"},
            {R"("transformation": "1,0,0,0,0,0", "layer": 9, "subtype": "wall_drawing")", R"("order":1,)"},
            {R"("transformation": "1,0,0,0,5,5", "layer": 9, "subtype": "mobile_floor")",
             R"("position":[17.06,2.33],"scale":[1.223,1.223],"Sprite":{"picture":"Textures/700","order":0,"mode":"TILED","size":[34.12,0],)"},
            {R"("transformation": "1,0,0,0,0,0", "subtype": "mobile_landscape")", R"("name":"700","active":false,)"},
            {R"("transformation": "1,0,0,0,0,0", "layer": -3, "subtype": "always")", R"("order":0}})"},
            {R"("transformation": "1,0,x")", "refused"},
        })
        EXPECT_NE(placed(picture).find(expected), std::string::npos) << picture << "\nbecame " << placed(picture);
}

TEST_F(RoomImportTest, PicturesComeWithTheirPivotsAndReplaceNone) {
    fs::create_directories(folder / "from");
    for (const char* name : {"chair.svg", "lamp.svg", "rug.svg"}) std::ofstream(folder / "from" / name) << name;
    std::ofstream(folder / "from" / ".DS_Store") << "of no use to the game";
    std::ofstream(folder / "pivots.txt") << "chair_0.5_0.1,lamp_0.5_0\n";
    ASSERT_TRUE(run("pictures from room_7 pivots.txt")) << text("told");
    EXPECT_EQ(text("told"), "rooms/room_7/chair  Textures/chair  pivot 0.5 0.1\nrooms/room_7/lamp  Textures/lamp  pivot 0.5 0\n"
                            "rooms/room_7/rug  Textures/rug\n");
    EXPECT_EQ(text("room_7/rug.svg"), "rug.svg");
    EXPECT_FALSE(run("pictures from room_7"));
}
