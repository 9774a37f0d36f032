#include "engine/headless.h"
#include "engine/json.h"
#include "engine/pages.h"
#include "engine/picture_index.h"
#include "engine/resources.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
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
        const std::string program = fs::read_symlink("/proc/self/exe").parent_path() / "bake", to = folder.string();
        return std::system(("'" + program + "' " + to + "/art " + to + "/cache " + to + " > " + to + "/told 2>&1").c_str()) == 0;
    }
    PictureIndex index() const {
        std::ifstream file(folder / "Pages/pictures.json");
        PictureIndex read;
        EXPECT_FALSE(readJson(std::string{std::istreambuf_iterator<char>(file), {}}, read));
        return read;
    }
    std::string page(int number) const {
        std::ifstream file(folder / "Pages" / (std::to_string(number) + ".page"), std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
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
        EXPECT_EQ(baked.pages[part.page].hasHalf, isHalf);
        EXPECT_EQ(baked.pages[part.page].hasFull, !isHalf);
    }
}

TEST_F(BakeTest, WhatIsMuchLargerThanItsIconHasOneOfItsOwn) {
    for (const char* large : {"2", "3"})
        std::ofstream(folder / "art/rooms" / (std::string(large) + ".svg"))
            << R"(<svg xmlns="http://www.w3.org/2000/svg" width="1000" height="600"/>)";
    std::ofstream(folder / "art/rooms/3_icon.svg") << R"(<svg xmlns="http://www.w3.org/2000/svg" width="90" height="80"/>)";
    ASSERT_TRUE(bake("page room  unit 200  scale .5\nrooms/*  icon 100 100  Textures/*\n"));
    std::map<std::string, Vec2> sizes;
    for (const PictureIndex::Entry& picture : index().pictures) {
        sizes[picture.names.at(0)] = picture.size;
        if (picture.names[0] == "Textures/2_icon") EXPECT_NEAR(picture.unit, 20, .1f) << "as large in the world";
    }
    EXPECT_EQ(sizes, (std::map<std::string, Vec2>{{"Textures/1", {150, 50}},
                                                  {"Textures/2", {500, 300}},
                                                  {"Textures/2_icon", {100, 60}},
                                                  {"Textures/3", {500, 300}},
                                                  {"Textures/3_icon", {46, 40}}})); // which somebody drew
}

TEST_F(BakeTest, WhatIsNeitherPathNorSettingIsRefused) {
    for (const char* wrong : {"scale", "scale 0", "icon 100", "prefabs/Rooms/*", "Rooms", "halves"})
        EXPECT_FALSE(bake(std::string("page room\nrooms/*  ") + wrong + '\n')) << wrong;
}

TEST_F(BakeTest, APageChangesWithItsDrawings) {
    const auto baked = [&] {
        EXPECT_TRUE(bake("page room\nrooms/*  Prefabs/Rooms/*\n"));
        return page(0);
    };
    const std::string before = baked();
    EXPECT_EQ(baked(), before);
    std::ofstream(folder / "art/rooms/1.svg") << R"(<svg xmlns="http://www.w3.org/2000/svg" width="300" height="101"/>)";
    EXPECT_NE(baked(), before);
}

TEST_F(BakeTest, WhatIsPackedSmallLooksTheSame) {
    for (const char* name : {"1", "2"}) // soft to nothing, and higher than one strip
        std::ofstream(folder / "art/rooms" / (std::string(name) + ".svg"))
            << R"(<svg xmlns="http://www.w3.org/2000/svg" width="300" height="1500"><radialGradient id="g">)"
            << R"(<stop stop-color="#F80"/><stop offset="1" stop-color="#08F" stop-opacity="0"/></radialGradient>)"
            << R"(<rect width="300" height="1500" fill='url(#g)'/></svg>)";
    ASSERT_TRUE(bake("page exact  exact\nrooms/1  Prefabs/Rooms/1\npage small\nrooms/2  Prefabs/Rooms/2\n"));
    const HeadlessApp app;
    resources::addFolder(folder);
    const PagePixels exact = pages::load(pages::named("exact").at(0)), small = pages::load(pages::named("small").at(0));
    ASSERT_GT(exact.height, 1500);
    ASSERT_EQ(exact.bytes.size(), small.bytes.size());
    int farthest = 0;
    for (std::size_t i = 0; i < exact.bytes.size(); i += 4) {
        const std::uint8_t *a = &exact.bytes[i], *b = &small.bytes[i];
        ASSERT_EQ(a[3], b[3]);
        for (int colour = 0; colour < 3; ++colour) {
            ASSERT_LE(b[colour], b[3]) << "it would shine";
            farthest = std::max(farthest, std::abs(a[colour] - b[colour]));
        }
    }
    EXPECT_LE(farthest, 12);

    for (const int number : {0, 1}) { // one of each
        const fs::path file = folder / "Pages" / (std::to_string(number) + ".page");
        for (std::uintmax_t size = fs::file_size(file) - 1; size > 0; size /= 2) {
            fs::resize_file(file, size);
            EXPECT_EQ(pages::load(number).width, 0) << "cut off after " << size << " bytes";
        }
    }
}

// Its area is cut down to each part's own where it is given for the whole drawing; a share of each part stays as it is.
TEST_F(BakeTest, AFilterSharedByManyPartsLooksLikeOneOfTheirOwn) {
    for (const auto& [name, area] :
         {std::pair("1", R"(filterUnits="userSpaceOnUse" x="-600" y="-600" width="1800" height="1800")"),
          {"2", R"(x="-20" y="-20" width="41" height="41")"},
          {"3", R"(filterUnits="userSpaceOnUse" x="-100%" y="-100%" width="600%" height="600%")"}})
        std::ofstream(folder / "art/rooms" / (std::string(name) + ".svg"))
            << R"(<svg xmlns="http://www.w3.org/2000/svg" width="600" height="600"><filter id="f" )" << area
            << R"-(><feGaussianBlur stdDeviation="4 9"/></filter><path id="p" d="M0,0L90,40L60,90" transform="scale(2 1)"/>)-"
            << R"-(<g transform="translate(300,80) rotate(30)" stroke="#08F" stroke-width="30" fill="none">)-"
            << R"-(<path d="M40,0V99L90,9" filter="url(#f)" transform="rotate(-70)"/><use href="#p" filter="url(#f)"/></g>)-"
            << R"-(<g id="g" filter="url(#f)"><circle cx="99" cy="450" r="60" fill="#F80" filter="url(#f)"/></g>)-"
            << R"-(<use href="#g" x="300" y="-40" opacity=".5" filter="url(#f)"/></svg>)-";
    ASSERT_TRUE(bake("page 1  exact\nrooms/1  Prefabs/Rooms/1\npage 2  exact\nrooms/2  Prefabs/Rooms/2\n"
                     "page 3  exact\nrooms/3  Prefabs/Rooms/3\n"));
    const std::string shared = page(0), own = page(1), ofDrawing = page(2);
    EXPECT_GT(shared.size(), 10000u);
    EXPECT_TRUE(shared == own);
    EXPECT_TRUE(shared == ofDrawing);
}
