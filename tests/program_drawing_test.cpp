// The game's program as people start it.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

std::string read(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

struct ProgramTest : testing::Test {
    const fs::path folder = fs::path(testing::TempDir()) / ("lantern-lane-program-" + std::to_string(getpid()));
    const fs::path program = fs::read_symlink("/proc/self/exe").parent_path() / "lantern-lane";
    std::string said; // on standard error
    ProgramTest() { fs::create_directories(folder); }
    ~ProgramTest() override { fs::remove_all(folder); }

    int run(const std::string& options, const std::string& environment = "") {
        const std::string command = "cd '" + folder.string() + "' && " + environment + " timeout -s KILL 60 '" +
                                    program.string() + "' --data data " + options + " 2> said > /dev/null";
        const int status = std::system(command.c_str());
        said = read(folder / "said");
        return WEXITSTATUS(status);
    }
    // In a window that nobody sees. The signal ends it after so many frames: a busy machine takes its time until the first.
    void play(const std::string& options, int frames, const std::string& signal) {
        const std::string command = "cd '" + folder.string() + "'; > touches; SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy '" +
                                    program.string() + "' --data data --record touches " + options + " 2> said > /dev/null & " +
                                    "for i in $(seq 600); do [ $(wc -l < touches) -gt " + std::to_string(frames) +
                                    " ] && break; sleep .1; done; kill -s " + signal + " $!; wait $! 2> /dev/null";
        EXPECT_NE(std::system(command.c_str()), -1);
        said = read(folder / "said");
    }
};

TEST_F(ProgramTest, DrawsWithoutADisplay) {
    ASSERT_EQ(run("--show Prefabs/UI/Popup --size 640x480 --seed 5 --picture popup.png --at 0,0.5"), 0) << said;
    const std::string first = read(folder / "popup-0.png"), second = read(folder / "popup-0.5.png");
    ASSERT_GT(second.size(), 10'000u);
    EXPECT_EQ(second.substr(16, 8), std::string("\0\0\2\x80\0\0\1\xE0", 8)); // 640 x 480
    EXPECT_NE(first, second);                                                // it fades in

    const std::string desktop = "env -u DISPLAY -u WAYLAND_DISPLAY SDL_VIDEODRIVER=x11"; // as some set it for all games
    ASSERT_EQ(run("--show Prefabs/UI/Popup --size 640x480 --seed 5 --picture again.png --at 0,0.5", desktop), 0) << said;
    EXPECT_TRUE(read(folder / "again-0.5.png") == second);
}

TEST_F(ProgramTest, TapsOnButtonsOfAPicture) {
    const std::string popup = "--show Prefabs/UI/Popups/NoInternetConnectionPopup --size 640x480 --seed 5 --at 3 --picture ";
    ASSERT_EQ(run(popup + "open.png"), 0) << said;
    ASSERT_EQ(run(popup + "beside.png --tap 2,2@1.5"), 0) << said;
    ASSERT_EQ(run(popup + "closed.png --tap 2,2@1 --tap 320,340@1.5"), 0) << said;
    EXPECT_TRUE(read(folder / "open.png") == read(folder / "beside.png"));
    EXPECT_FALSE(read(folder / "open.png") == read(folder / "closed.png"));
}

TEST_F(ProgramTest, FilmsWhatIsPlayed) {
    std::ofstream(folder / "touches")
        << "film swap\nswap 5,1 5,2\n&wait 0.5\n&cut\nhold 4,4\n&film held\n&wait 0.2\n&cut\nfree\n";
    const std::string player = (program.parent_path() / "level-player").string();
    const std::string command =
        "cd '" + folder.string() + "' && '" + player + "' 1 --touches touches --film films --size 640x480";
    ASSERT_EQ(std::system((command + " > /dev/null").c_str()), 0);
    EXPECT_GT(read(folder / "films/swap-00.333.png").size(), 10'000u);
    EXPECT_NE(read(folder / "films/swap-00.100.png"), read(folder / "films/swap-00.333.png"));
    EXPECT_TRUE(fs::exists(folder / "films/held-00.200.png"));
    EXPECT_FALSE(fs::exists(folder / "films/held-00.233.png"));
    EXPECT_NE(read(folder / "films/swap-sounds.txt").find("00."), std::string::npos);
}

TEST_F(ProgramTest, ThePlanOfLevelsMakesThoseThatAreThere) { // or the next who runs the level maker changes others, too
    fs::copy("levels", folder / "levels", fs::copy_options::recursive);
    const std::string maker = (program.parent_path() / "level-maker").string();
    EXPECT_EQ(std::system(("cd '" + folder.string() + "' && '" + maker + "' > said").c_str()), 0);
    EXPECT_TRUE(read(folder / "levels/made.tsv") == read("levels/made.tsv")) << read(folder / "said");
}

TEST_F(ProgramTest, ItsWindowFitsOnTheDisplay) {
    play("--show Prefabs/UI/Popup", 1, "KILL"); // the one that nobody sees has 1024 x 768
    EXPECT_NE(read(folder / "touches").find("%22width%22%3A917%2C%22height%22%3A688%2C"), std::string::npos) << said;
}

TEST_F(ProgramTest, PlaysARecordingBack) {
    // What a player saw in the window, up to the moment at which the game was ended by force.
    play("--show Prefabs/UI/Popup --size 640x480", 45, "KILL");
    ASSERT_EQ(run("--replay touches --picture first.png --at 0.2,1"), 0) << said;
    ASSERT_EQ(run("--replay touches --picture second.png --at 0.2,1"), 0) << said;
    for (const char* moment : {"-0.2.png", "-1.png"}) {
        const std::string first = read(folder / (std::string("first") + moment));
        EXPECT_GT(first.size(), 10'000u);
        EXPECT_TRUE(first == read(folder / (std::string("second") + moment)));
    }
}

TEST_F(ProgramTest, ClosingItKeepsThePlayersProfile) {
    const fs::path profile = folder / "data/Player.json";
    fs::create_directories(profile.parent_path());
    std::ofstream(profile) << "damaged";
    // In the middle of its music. A recorded run is offline, so the player is there from the first frame.
    play("", 100, "TERM");
    EXPECT_TRUE(read(profile).starts_with(R"({"playerId":0,)")) << said;

    const auto isKept = [&](const fs::path& file) {
        return file.string().starts_with(profile.string() + ".damaged-") && read(file) == "damaged";
    };
    EXPECT_TRUE(std::ranges::any_of(fs::directory_iterator(profile.parent_path()), isKept)) << said;
}

TEST_F(ProgramTest, SaysInOneSentenceWhatIsWrong) {
    const struct {
        const char *options, *environment, *sentence;
        int status;
    } cases[] = {
        {"--colour red", "", "There is no option --colour; --help lists them.\n", 2},
        {"--size 12", "", "--size takes width and height in pixels, as 1366x1024, not \"12\".\n", 2},
        {"--at soon", "", "--at takes seconds, as 1.5 or 1,1.5,2, not \"soon\".\n", 2},
        {"--at 1", "", "--at goes with --picture.\n", 2},
        {"--at inf", "", "--at takes seconds, as 1.5 or 1,1.5,2, not \"inf\".\n", 2},
        {"--tap 5,5 --picture p.png", "", "--tap takes a pixel of the picture and seconds, as 683,512@1.5, not \"5,5\".\n", 2},
        {"--replay said", "", "said is no recording of touches.\n", 2},
        {"", "mkdir -p data && flock data", "The game is open already. With --data another one keeps its own progress.\n", 1},
        {"", "LANTERN_LANE_RESOURCES=/nowhere", "The folder /nowhere with the game's data is missing: ./play builds it.\n", 1},
    };
    for (const auto& one : cases) {
        EXPECT_EQ(run(one.options, one.environment), one.status) << one.options;
        EXPECT_EQ(said, one.sentence);
    }
    EXPECT_EQ(run("--show Prefabs/UI/Popup", "env -u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER"), 1);
    EXPECT_NE(said.find("There is no display"), std::string::npos) << said;
    for (const char* withoutOpenGl : {"__EGL_VENDOR_LIBRARY_FILENAMES=/nowhere", "SDL_RENDER_DRIVER=software"}) {
        EXPECT_EQ(run("--show Prefabs/UI/Popup --picture p.png", withoutOpenGl), 1);
        EXPECT_NE(said.find("OpenGL ES 2 is needed"), std::string::npos) << said;
    }
}

}
