/*
 * Draws the opening board of each given level at half its width and height and pastes it, with the
 * level's number, on one white sheet. drawSheet gives inProcesses two functions: pictureOf makes
 * the picture for an index, the other puts it on the Sheet. Between them a picture is a string of
 * four bytes a pixel, row by row, and an empty one means that no screen opened. The Sheet has its
 * full size from the start, so pictures may arrive in any order.
 */
#include "level_maker/sheet.h"

#include "app/played_level.h"
#include "engine/screen.h"
#include "engine/services.h"
#include "level_maker/processes.h"

#include <algorithm>
#include <array>
#include <vector>

namespace {

constexpr int IN_A_ROW = 10, GAP = 8, SHRUNK = 2;
constexpr Vec2 SCREEN{512, 384};
constexpr int WIDTH = 380 / SHRUNK, HEIGHT = 372 / SHRUNK; // of the part that shows the board
constexpr float TIME_TO_APPEAR = 1.5f;

std::string pictureOf(int number, const std::string& file) {
    PlayedLevel level({number, file});
    engine().device.screen = engine().device.safeSize = SCREEN;
    engine().device.resized();
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    if (!screen) return {};
    for (const float end = level.now() + TIME_TO_APPEAR; level.now() < end;) level.frame();
    screen->draw();
    const PagePixels whole = screen->picture();

    // Half the size, each pixel the mean of four.
    std::string pixels;
    // The part shown lies in the middle: in a picture of 512 x 384 it begins at column 66 and row
    // 6.
    const int left = (whole.width - WIDTH * SHRUNK) / 2, top = (whole.height - HEIGHT * SHRUNK) / 2;
    for (int y = 0; y < HEIGHT; ++y)
        for (int x = 0; x < WIDTH; ++x)
            for (int part = 0; part < 4; ++part) {
                int sum = 0;
                for (int i = 0; i < SHRUNK * SHRUNK; ++i) {
                    const int column = left + x * SHRUNK + i % SHRUNK, row = top + y * SHRUNK + i / SHRUNK;
                    sum += whole.bytes[static_cast<std::size_t>((row * whole.width + column) * 4 + part)];
                }
                pixels += static_cast<char>(sum / (SHRUNK * SHRUNK));
            }
    return pixels;
}

// Figures of 3 x 5 points, a bit each, rows from the top.
constexpr std::array<int, 10> FIGURES{0b111101101101111, 0b010110010010111, 0b111001111100111, 0b111001111001111,
                                      0b101101111001001, 0b111100111001111, 0b111100111101111, 0b111001001001001,
                                      0b111101111101111, 0b111101111001111};

class Sheet {
public:
    explicit Sheet(int count) {
        // Rows round up: 23 levels need (23 + 9) / 10 = 3 of them. Fewer than ten levels make a
        // narrower sheet.
        const int rows = (count + IN_A_ROW - 1) / IN_A_ROW, columns = std::min(count, IN_A_ROW);
        pixels.width = columns * (WIDTH + GAP) + GAP, pixels.height = rows * (HEIGHT + GAP) + GAP;
        pixels.bytes.assign(static_cast<std::size_t>(pixels.width) * pixels.height * 4, 255);
    }
    // The length is not looked at here, so the picture must hold WIDTH * HEIGHT * 4 bytes. The
    // number goes on last, or the picture would cover it.
    void add(int place, int number, const std::string& picture) {
        const int left = GAP + place % IN_A_ROW * (WIDTH + GAP), top = GAP + place / IN_A_ROW * (HEIGHT + GAP);
        for (int y = 0; y < HEIGHT; ++y)
            std::copy_n(picture.data() + y * WIDTH * 4, WIDTH * 4, reinterpret_cast<char*>(&pixels.bytes[at(left, top + y)]));
        write(std::to_string(number), left + 4, top + 4);
    }
    const PagePixels& picture() const { return pixels; }

private:
    std::size_t at(int x, int y) const { return static_cast<std::size_t>(y * pixels.width + x) * 4; }
    void write(const std::string& number, int left, int top) {
        constexpr int POINT = 3, ADVANCE = 4 * POINT;
        for (const char figure : number) {
            // The top left point of a figure is bit 14, the bottom right one bit 14 - 4 * 3 - 2 =
            // 0. Each point fills 3 x 3 pixels.
            for (int y = 0; y < 5 * POINT; ++y)
                for (int x = 0; x < 3 * POINT; ++x)
                    if (FIGURES[figure - '0'] >> (14 - y / POINT * 3 - x / POINT) & 1)
                        std::fill_n(&pixels.bytes[at(left + x, top + y)], 4, 255);
            left += ADVANCE;
        }
    }
    PagePixels pixels;
};

}

bool drawSheet(const std::map<int, std::string>& levelFiles, const std::string& path) {
    const std::vector<std::pair<int, std::string>> levels(levelFiles.begin(), levelFiles.end());
    Sheet sheet(static_cast<int>(levels.size()));
    bool isWhole = true;
    inProcesses(
        static_cast<int>(levels.size()), [&](int i) { return pictureOf(levels[i].first, levels[i].second); },
        [&](int i, const std::string& picture) {
            // A picture of the wrong size leaves its place white and makes the result false, but
            // the others are still drawn.
            if (picture.size() != WIDTH * HEIGHT * 4)
                isWhole = false;
            else
                sheet.add(i, levels[i].first, picture);
        });
    // Writing comes first in the condition, so that an incomplete sheet is saved too.
    return writePng(path, sheet.picture()) && isWhole;
}
