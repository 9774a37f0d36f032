#include "engine/app.h"
#include "engine/desktop.h"
#include "engine/fail.h"
#include "engine/scripted.h"
#include "engine/text.h"
#include "killed_child.h"

#include <filesystem>
#include <fstream>

namespace {

constexpr float HOUR = 3600; // a full disk is tried again when a test says so, not while it looks

struct FilesTest : testing::Test {
    const std::string folder = testing::TempDir() + "lantern-lane-files-" + std::to_string(getpid());
    std::unique_ptr<Files> files = open();
    ScriptedLog log;
    std::unique_ptr<Files> open() const { return desktopFiles(folder, folder + "/cache", HOUR); }
    // Past what still waits to be written
    std::string onDisk(const std::string& name) const {
        std::ifstream file(folder + "/" + name);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    ~FilesTest() override {
        files.reset();
        std::filesystem::remove_all(folder);
    }
};

TEST_F(FilesTest, EveryChangeIsSeenAtOnceAndOutlivesTheRun) {
    const std::string bytes("a\0b\r\n", 5), large(3'000'000, 'l');
    const auto look = [&] {
        EXPECT_EQ(files->read(folder + "/Levels/12.3.bytes"), bytes);
        EXPECT_EQ(files->read(folder + "/Levels/2.0.bytes"), "");
        EXPECT_EQ(files->read(folder + "/Levels"), std::nullopt);
        EXPECT_EQ(files->read(folder + "/Player.json"), "99");
        EXPECT_EQ(files->read(folder + "/old"), std::nullopt);
        EXPECT_FALSE(files->has(folder + "/old"));
        EXPECT_EQ(files->list(folder), (std::vector<std::string>{"Player.json", "large", "moved"}));
        EXPECT_EQ(files->list(folder + "/Levels"), (std::vector<std::string>{"12.3.bytes", "2.0.bytes"}));
        EXPECT_EQ(files->list(folder + "/nowhere"), std::vector<std::string>());
    };
    files->write(folder + "/from", "");
    files->move(folder + "/from", folder + "/moved");
    files->write(folder + "/old", "x");
    files->write(folder + "/large", large); // keeps the disk busy
    files->write(folder + "/Levels/12.3.bytes", bytes);
    files->write(folder + "/Levels/2.0.bytes", "");
    for (int i = 0; i < 100; ++i) files->write(folder + "/Player.json", std::to_string(i));
    files->remove(folder + "/old");
    look();
    files = open();
    look();
}

TEST_F(FilesTest, AKillLeavesAllFilesAsTheyStoodAtOneMoment) {
    for (int round = 0; round < 30; ++round) {
        killAfterReports(3, [&, child = std::unique_ptr<Files>()](int report) mutable {
            if (!child) child = open(); // a copied program has none of the threads
            const int number = round * 10 + report;
            child->write(folder + "/wallet", concat(number, std::string(report % 2 == 0 ? 2'000'000 : 10, ' '), '.'));
            child->write(folder + "/inbox", std::to_string(number)); // first by its name, but asked for later
            if (report == 0) child->finish();
            usleep(round * 200);
        });
        const std::string wallet = onDisk("wallet");
        const int paid = std::stoi(wallet), taken = std::stoi(onDisk("inbox"));
        EXPECT_EQ(wallet.back(), '.') << "cut short";
        EXPECT_TRUE(taken == paid || taken == paid - 1) << taken << " of " << paid;
        EXPECT_GE(taken, round * 10) << "what was finished is kept";
    }
    files->write(folder + "/wallet", "");
    files->finish();
    const auto names = std::ranges::distance(std::filesystem::directory_iterator(folder));
    EXPECT_EQ(names, 2) << "what the killed ones left unfinished is gone";
}

TEST_F(FilesTest, AFaultOfTheProgramEndsItWhenAllIsOnDisk) {
    const auto work = [this] {
        DesktopServices desktop(open(), DesktopServices::Network::OFF);
        App app(desktop.services());
        endAtFaults();
        engine().files.write(folder + "/wallet", std::string(2'000'000, ' '));
        fail("a fault");
    };
    EXPECT_DEATH(work(), "a fault");
    EXPECT_EQ(onDisk("wallet").size(), 2'000'000);
}

TEST_F(FilesTest, AServersWordsDontSteerTheTerminal) {
    DesktopServices desktop(open(), DesktopServices::Network::OFF);
    testing::internal::CaptureStderr();
    desktop.services().log.error("a \x1b[2J \u009b1m \x9b[ b\n\u00e4");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "error: a ?[2J ?1m ?[ b\n\u00e4\n");
}

// The name under which a file is written leads to a device that is always full, until it is written again.
TEST_F(FilesTest, AFullDiskIsToldOnceAndTriedAgain) {
    files->write(folder + "/Player.json", "old");
    files->finish();
    std::filesystem::create_symlink("/dev/full", concat(folder, "/Player.json.", getpid(), ".unfinished"));
    files->write(folder + "/Player.json", "new");
    files->write(folder + "/inbox", "after it");
    std::vector<Files::Fault> faults;
    while (faults.empty()) faults = files->takeFaults();
    EXPECT_EQ(concat(faults.size(), faults[0].path, faults[0].reason),
              concat(1, folder, "/Player.json", "No space left on device"));
    for (const char* text : {"1", "2", "3"}) files->write(folder + "/wallet", text), files->write(folder + "/inbox", "after it");
    EXPECT_EQ(files->read(folder + "/Player.json"), "new") << "the game goes on with it";
    EXPECT_EQ(files->read(folder + "/wallet"), "3");
    EXPECT_EQ(onDisk("Player.json") + onDisk("inbox"), "old") << "all wait, and keep their order";
    files->finish();
    EXPECT_EQ(onDisk("Player.json") + onDisk("wallet") + onDisk("inbox"), "new3after it");

    files->write(folder + "/Player.json/below a file", "");
    files->write(folder + "/Player.json", "newer");
    files->finish();
    EXPECT_EQ(onDisk("Player.json"), "newer") << "what can never be written holds up nothing";
    EXPECT_EQ(files->takeFaults().size(), 1u);
}

TEST_F(FilesTest, TwoGamesInOneFolderNeverMixTheirTexts) {
    constexpr int ROUNDS = 60;
    const auto writeAs = [&](char letter, std::size_t size) {
        const auto own = open();
        for (int round = 0; round < ROUNDS; ++round) {
            own->write(folder + "/Player.json", std::string(size, letter));
            own->finish();
            const std::string found = onDisk("Player.json");
            if (found != std::string(1'000'000, 'a') && found != std::string(700'000, 'b')) return false;
        }
        return own->takeFaults().empty();
    };
    const pid_t other = fork();
    if (other == 0) _exit(writeAs('b', 700'000) ? 0 : 1);
    EXPECT_TRUE(writeAs('a', 1'000'000));
    int status = 1;
    waitpid(other, &status, 0);
    EXPECT_EQ(status, 0);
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

TEST_F(FilesTest, NobodyElseCanKeepAPlayerOut) { // by locking the folder first
    std::filesystem::remove_all(folder);
    ASSERT_TRUE(claimFolder(folder));
    EXPECT_EQ(std::filesystem::status(folder).permissions(), std::filesystem::perms::owner_all);
}

TEST_F(FilesTest, AFolderIsTheSameDeviceBeforeAndAfterItsFirstRun) {
    const std::filesystem::path start = std::filesystem::current_path(), whole = folder;
    std::filesystem::current_path(whole.parent_path());
    std::filesystem::remove_all(whole);
    const std::string first = identifierFor(whole.filename());
    EXPECT_EQ(identifierFor(folder + "/"), first);
    std::filesystem::create_directory(whole);
    EXPECT_EQ(identifierFor(whole.filename()), first);
    EXPECT_EQ(identifierFor(folder), first);
    std::filesystem::current_path(start);
}

}
