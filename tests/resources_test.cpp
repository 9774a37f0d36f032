#include "engine/audio.h"
#include "engine/headless.h"
#include "engine/pages.h"
#include "engine/resources.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace {

TEST(Resources, PicturesGoByAllTheirNames) {
    HeadlessApp app;
    const Picture* alone = resources::picture("View/Textures/GameField/Entities/entity_21");
    const Picture* icon = resources::picture("View/Textures/GameField/Boosters/rocket");
    ASSERT_TRUE(alone && icon);
    EXPECT_EQ(alone->name, "entity_21");
    EXPECT_EQ(alone->size, (Vec2{200, 200}));
    EXPECT_EQ(alone->pixelsPerUnit, 200);
    EXPECT_EQ(alone->baked, icon->baked);

    const auto sheet = resources::sheet("View/Textures/GameField/Cells/CellSprites");
    ASSERT_EQ(sheet.size(), 2u);
    EXPECT_EQ(sheet[0]->name, "cell");
    EXPECT_EQ(sheet[1]->name, "cell_back_light");
    EXPECT_EQ(resources::picture("View/Textures/GameField/Cells/CellSprites"), sheet[0]);

    EXPECT_EQ(resources::picture("view/textures/gamefield/entities/entity_21"), nullptr);
    EXPECT_TRUE(resources::sheet("View/Textures/Nothing").empty());
}

TEST(Resources, PagesHoldWhatTheIndexSays) {
    HeadlessApp app;
    const BakedPicture& gem = *resources::picture("View/Textures/GameField/Entities/entity_11")->baked;
    EXPECT_EQ(gem.full.page, gem.half.page);
    EXPECT_EQ(gem.full.width, gem.half.width * 2);
    EXPECT_EQ(gem.full.height, gem.half.height * 2);
    const PagePixels page = pages::load(gem.full.page);
    ASSERT_EQ(page.bytes.size(), std::size_t(4) * page.width * page.height);

    // The armchair is red in its middle, in both sizes.
    for (const PagePart& part : {gem.full, gem.half}) {
        const auto x = static_cast<std::size_t>(part.x + part.width / 2), y = static_cast<std::size_t>(part.y + part.height / 2);
        const std::uint8_t* middle = &page.bytes[(y * page.width + x) * 4];
        EXPECT_GT(middle[0], 150);
        EXPECT_LT(middle[2], 110);
        EXPECT_EQ(middle[3], 255);
    }
}

TEST(Resources, TextsAreFoundAndListed) {
    HeadlessApp app;
    EXPECT_TRUE(resources::text("Data/Configs/economy"));
    EXPECT_EQ(resources::text("Data/Configs/Economy"), std::nullopt);
    EXPECT_EQ(resources::text("Data/Configs"), std::nullopt);
    const auto names = resources::list("Data/Configs");
    EXPECT_TRUE(std::set(names.begin(), names.end()).contains("economy"));
    EXPECT_TRUE(std::ranges::is_sorted(names));
    EXPECT_TRUE(resources::list("Data/Nothing").empty());
}

TEST(Audio, SoundsLastAsLongAsTheyWouldBeHeard) {
    HeadlessApp app;
    const Sound* shuffle = resources::sound("Sounds/SHUFFLE");
    const Sound* tick = resources::sound("Sounds/ENTITY_DROPPED_DOWN");
    ASSERT_TRUE(shuffle && tick);
    EXPECT_EQ(resources::sound("Sounds/SILENCE"), nullptr);

    AudioPlayer& player = Object::create("Player").add<AudioPlayer>();
    EXPECT_FALSE(player.isPlaying());
    player.playOnce(tick);
    player.playOnce(shuffle);
    EXPECT_TRUE(player.isPlaying());
    app.run(.3f);
    EXPECT_TRUE(player.isPlaying());
    app.run(5);
    EXPECT_FALSE(player.isPlaying());

    player.loop(resources::sound("Sounds/MUSIC_LEVEL"), 2);
    app.run(200);
    EXPECT_TRUE(player.isPlaying());
    player.stop();
    EXPECT_FALSE(player.isPlaying());
    player.playOnce(nullptr);
    EXPECT_FALSE(player.isPlaying());
}

}
