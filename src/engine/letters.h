// Letters of the two fonts: measured the same with and without a screen, drawn into pages as they are first used.
#pragma once

#include "pages.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

class Letters {
public:
    enum class Look { PLAIN, FAT, UNDER }; // strokes of 2 %, 5 % and 22 % of the size around it
    struct Glyph {
        Area box;                                  // from the pen on the base line, in shares of the font size, y up
        int page = 0;                              // of pages()
        float x = 0, y = 0, width = 0, height = 0; // on it, pixels
    };
    struct Page {
        PagePixels pixels;
        int x = 0, y = 0, row = 0;          // where the next letter goes
        int changedFrom = 0, changedTo = 0; // rows that the screen hasn't seen yet
    };
    static Letters& all();
    float advance(Text::Font font, char32_t letter, char32_t next);            // to the next pen, share of the size
    float capital(Text::Font font);                                            // height of a capital letter
    float line(Text::Font font);                                               // from base line to base line
    static int step(float pixels);                                             // letters are drawn in steps of size
    const Glyph* glyph(Text::Font font, int step, Look look, char32_t letter); // stays where it is; none for blanks
    std::vector<Page>& pages() { return filled; }

    // On the first page: a white patch, and a band whose upper and lower edge fade away.
    static constexpr int PAGE = 1024, WHITE = 4, BAND = 12, BAND_HEIGHT = 16;
private:
    Letters();
    ~Letters();
    struct Face;
    Face& face(Text::Font font) { return *faces[static_cast<int>(font)]; }
    Page& pageFor(int width, int height);
    std::unique_ptr<Face> faces[2];
    std::unordered_map<std::uint64_t, Glyph> glyphs;
    std::vector<Page> filled;
};
char32_t nextLetter(std::string_view& text); // takes one character off the front of UTF-8 text
