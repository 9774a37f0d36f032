#include "engine/json.h"
#include "engine/picture_index.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
class BakeTest : public testing::Test {
protected:
    BakeTest() {
        fs::create_directories(folder / "art/rooms");
        std::ofstream(folder / "art/rooms/1.svg") << R"(<svg xmlns="http://www.w3.org/2000/svg" width="300" height="101">)"
                                                     R"(<rect width="300" height="101" fill="#F00"/></svg>)";
    }
    ~BakeTest() override { fs::remove_all(folder); }
    bool bake(const std::string& list) const {
        std::ofstream(folder / "art/pictures.txt") << list;
        const fs::path program = fs::read_symlink("/proc/self/exe").parent_path() / "bake";
        const std::string to = folder.string();
        return std::system((program.string() + ' ' + to + "/art " + to + "/cache " + to + " > " + to + "/told 2>&1").c_str()) ==
               0;
    }
    PictureIndex index() const {
        std::ifstream file(folder / "Pages/pictures.json");
        PictureIndex read;
        EXPECT_FALSE(readJson(std::string{std::istreambuf_iterator<char>(file), {}}, read));
        return read;
    }
    const fs::path folder = fs::temp_directory_path() / ("bake-" + std::to_string(getpid()));
};
}

TEST_F(BakeTest, ADrawingBakedSmallerStaysAsLargeInTheWorld) {
    ASSERT_TRUE(bake("page room  unit 200  scale .5  halves apart\nrooms/*  slices 20  Prefabs/Rooms/*\n"));
    const PictureIndex baked = index();
    ASSERT_EQ(baked.pictures.size(), 1u);
    const PictureIndex::Entry& picture = baked.pictures[0];
    EXPECT_EQ(picture.names, std::vector<std::string>{"Prefabs/Rooms/1"});
    EXPECT_EQ(picture.size, (Vec2{150, 50}));
    EXPECT_EQ(picture.unit, 100);
    EXPECT_EQ(picture.left, 10);
    EXPECT_EQ(picture.full.height, 50); // the drawing fills it to the edge
    ASSERT_EQ(baked.pages.size(), 2u);
    for (const auto& [part, isHalf] : {std::pair(picture.full, false), {picture.half, true}}) {
        EXPECT_EQ(baked.pages[part.page].name, "room");
        EXPECT_EQ(baked.pages[part.page].isHalf, isHalf);
    }
}

TEST_F(BakeTest, WhatIsNeitherPathNorSettingIsRefused) {
    for (const char* wrong : {"scale", "scale 0", "prefabs/Rooms/*", "Rooms", "halves"})
        EXPECT_FALSE(bake(std::string("page room\nrooms/*  ") + wrong + '\n')) << wrong;
}
