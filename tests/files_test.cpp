#include "engine/desktop.h"
#include "engine/scripted.h"
#include "killed_child.h"

#include <filesystem>

namespace {

struct FilesTest : testing::Test {
    std::string folder = testing::TempDir() + "lantern-lane-files-" + std::to_string(getpid());
    std::unique_ptr<Files> files = desktopFiles(folder, folder + "/cache");
    ScriptedLog log;
    ~FilesTest() override { files->remove(folder); }
};

TEST_F(FilesTest, KeepWhatIsWritten) {
    const std::string bytes("a\0b\r\n", 5);
    EXPECT_TRUE(files->write(folder + "/Levels/12.3.bytes", bytes));
    EXPECT_TRUE(files->write(folder + "/Levels/2.0.bytes", ""));
    EXPECT_EQ(files->read(folder + "/Levels/12.3.bytes"), bytes);
    EXPECT_EQ(files->read(folder + "/Levels/2.0.bytes"), "");
    EXPECT_EQ(files->read(folder + "/Levels"), std::nullopt);
    EXPECT_EQ(files->list(folder + "/Levels"), (std::vector<std::string>{"12.3.bytes", "2.0.bytes"}));
    EXPECT_EQ(files->list(folder + "/nowhere"), std::vector<std::string>());
    files->remove(folder + "/Levels");
    EXPECT_EQ(files->read(folder + "/Levels/2.0.bytes"), std::nullopt);
    EXPECT_FALSE(files->write("/proc/no such place", "x"));
}

TEST_F(FilesTest, AKillLeavesTheOldFileOrTheNewOne) {
    const std::string path = folder + "/Player.json";
    const std::string small(10, 's'), large(3'000'000, 'l');
    ASSERT_TRUE(files->write(path, small));
    for (int round = 0; round < 15; ++round) {
        killAfterReports(round % 4 + 1, [&](int report) { files->write(path, report % 2 == 0 ? large : small); });
        const std::string found = files->read(path).value_or("");
        ASSERT_TRUE(found == small || found == large) << found.size() << " bytes";
        ASSERT_EQ(files->list(folder), std::vector<std::string>{"Player.json"});
    }
}

TEST_F(FilesTest, TheLastOfManyQuickTextsStays) {
    const std::string path = folder + "/Player.json", last(100'000, '9');
    for (int i = 0; i < 100; ++i) files->writeSoon(path, std::to_string(i));
    EXPECT_EQ(files->read(path), "99");
    files->writeSoon(path, "soon");
    EXPECT_TRUE(files->write(path, "now"));
    EXPECT_EQ(files->read(path), "now");
    files->writeSoon(path, last);
    files = desktopFiles(folder, folder + "/cache");
    EXPECT_EQ(files->read(path), last) << "the end waits for the disk";
}

TEST_F(FilesTest, PreferencesOutliveTheRun) {
    {
        const auto preferences = preferencesIn(*files, log);
        EXPECT_EQ(preferences->number("SOUND_MUTE"), std::nullopt);
        preferences->set("SOUND_MUTE", 1);
        preferences->set("name", "\"Zoë\"\n");
        preferences->set("kind", 3);
        preferences->set("kind", "text");
        preferences->save();
        preferences->set("SOUND_MUTE", 0);
    }
    const auto preferences = preferencesIn(*files, log);
    EXPECT_EQ(preferences->number("SOUND_MUTE"), 1);
    EXPECT_EQ(preferences->text("name"), "\"Zoë\"\n");
    EXPECT_EQ(preferences->number("kind"), std::nullopt);
    EXPECT_EQ(preferences->text("kind"), "text");
    EXPECT_TRUE(log.lines.empty());

    files->write(folder + "/preferences.json", "{ \"numbers\": {");
    EXPECT_EQ(preferencesIn(*files, log)->number("SOUND_MUTE"), std::nullopt);
    EXPECT_TRUE(log.has("are damaged, line 1"));
}

}
