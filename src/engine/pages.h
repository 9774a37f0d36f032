// Where the baked pictures lie. The build's index fills it, drawing reads it; the game sees `Picture` only.
#pragma once

#include "drawing.h"

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

struct PagePart { // on an atlas page, in its pixels, from the upper left corner
    int page = 0;
    float x = 0, y = 0, width = 0, height = 0;
};

struct BakedPicture {
    // Baked without its transparent rim. Both parts show exactly the same piece of the picture, so the rim is cut at even pixels.
    // They lie on the same page where it has room: a screen that mixes both sizes then stays one draw call.
    PagePart full, half;
    Vec2 trim;                                      // upper left corner of that piece in the whole picture, full-size pixels
    float left = 0, right = 0, top = 0, bottom = 0; // slices that may not stretch, full-size pixels of the whole picture
    std::vector<Vec2> outline;  // round about, in shares of the whole picture, y up; of those that others are cut to
    bool areSizesApart = false; // a screen has the pages of one of them only
};

struct PagePixels { // RGBA bytes, rows from the top, colours multiplied by alpha (as librsvg draws them)
    int width = 0, height = 0;
    std::vector<std::uint8_t> bytes;
};
namespace pages {
int count();
// By the name in art/pictures.txt, or all that begin with what stands before a star; where half sizes lie apart, either those or
// the full ones.
std::vector<int> named(std::string_view name, bool half = false);
std::size_t bytes(int page); // that it takes when it has been read
PagePixels load(int page);   // by any thread; empty when the file is missing or damaged
}
