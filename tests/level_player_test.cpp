// The level player as its users run it, and the game from one level to the next.
#include "app/played_level.h"
#include "board/model/board_text.h"
#include "core/app_services.h"
#include "core/profile_services.h"
#include "core/session.h"

#include <gtest/gtest.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>

namespace {

struct Output {
    std::string text;
    int status = 0;
};

class LevelPlayer : public testing::Test {
protected:
    LevelPlayer() { std::filesystem::create_directories(folder); }
    ~LevelPlayer() override { std::filesystem::remove_all(folder); }

    std::string write(const std::string& name, const std::string& text) const {
        std::ofstream(folder / name) << text;
        return folder / name;
    }
    static Output run(const std::string& arguments, const char* streams = "2>&1") {
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "level-player";
        Output output;
        FILE* pipe = popen(("'" + program.string() + "' " + arguments + ' ' + streams).c_str(), "r");
        std::array<char, 4096> part;
        while (const std::size_t length = fread(part.data(), 1, part.size(), pipe)) output.text.append(part.data(), length);
        output.status = WEXITSTATUS(pclose(pipe));
        return output;
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("level-player-" + std::to_string(getpid()));
};

TEST_F(LevelPlayer, TellsWhatTheTouchesDo) {
    const std::string touches = write("touches", R"(
new 5 b
swap 5,1 5,2
swap 1,8 1,7
tap 4,4
)");
    const Output output = run("1 --touches " + touches);
    EXPECT_EQ(0, output.status);
    for (const char* line :
         {"board\n", "touch swap 5,1 5,2\nmoves ", "touch swap 1,8 1,7\nrefused\n", "touch tap 4,4\n", "settled "})
        EXPECT_NE(std::string::npos, output.text.find(line)) << line << output.text;
    EXPECT_EQ(std::string::npos, output.text.find("end ")) << output.text;
}

// It has no move at first, and the number after the last built-in level.
TEST_F(LevelPlayer, PlaysALevelFileOnceItsBoardHasAMove) {
    LevelVO level = readLevelText(R"(
        r y b m g r
        b m g r y b
        g r y b m g
        y b m g r y
        m g r y b m
    )");
    level.countOfMoves = 17;
    const std::string file = write("level.json", R"({"level":13,"version":1,"data":)" + writeJson(level) + "}");
    const Output output = run(file + " --touches " + write("touches", "tap 0,0"));
    EXPECT_EQ(0, output.status);
    EXPECT_EQ(std::string::npos, output.text.find("r y b m g r\nb m g r y b")) << output.text;

    PlayedLevel played(readLevelChoice(file));
    EXPECT_EQ(13, service<ILevelProgression>().getCurrentLevelId().id);
    EXPECT_EQ(17, played.moves());
}

TEST_F(LevelPlayer, PlaysByItselfAndAlwaysTheSame) {
    const Output output = run("1 --auto 2 --seed 7");
    EXPECT_EQ(0, output.status);
    EXPECT_TRUE(output.text.starts_with("attempt 1 ")) << output.text;
    EXPECT_NE(std::string::npos, output.text.find("\nwon ")) << output.text;
    EXPECT_EQ(std::string::npos, output.text.find("win moves 0 ")) << "moves left at the win, not after its feast\n"
                                                                   << output.text;
    EXPECT_EQ(output.text, run("1 --auto 2 --seed 7").text);
    EXPECT_NE(output.text, run("1 --auto 2 --seed 8").text);
}

TEST_F(LevelPlayer, RefusesBadInputInOneLine) {
    const std::string cases[] = {"",
                                 "9999",
                                 "nowhere.json",
                                 "1 --auto 0",
                                 "1 --frame -1",
                                 "1 --touches nowhere",
                                 "1 --touches " + write("word", "jump 1,1"),
                                 "1 --touches " + write("cell", "tap 40,40"),
                                 "1 --touches " + write("stone", "new 3 r s"),
                                 "1 --touches " + write("gap", "new 3 r ."),
                                 "1 --touches " + write("column", "new 40 r"),
                                 write("broken.json", "{ \"gameField\": [")};
    for (const std::string& arguments : cases) {
        const Output output = run(arguments, "2>&1 >/dev/null");
        EXPECT_EQ(2, output.status) << arguments;
        EXPECT_EQ(1, std::ranges::count(output.text, '\n')) << arguments << '\n' << output.text;
    }
}

}
