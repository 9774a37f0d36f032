// Letters of the two fonts, and of others where those have none: measured the same with and without a screen, drawn into pages
// as they are first used.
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
        int x = 0, y = 0, row = 0;          // where the next letter goes, and how high its row is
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
    struct Source { // where a letter comes from
        Face* face = nullptr;
        std::uint32_t number = 0; // in its font; 0: a box, since no font has it
        float advance = 0;
    };
    Face& face(Text::Font font) { return *faces[static_cast<int>(font)]; }
    const Source& source(Text::Font font, char32_t letter);
    Source find(Text::Font font, char32_t letter);
    struct Room {
        int page, x, y;
    };
    Room roomFor(int width, int height);
    std::vector<std::unique_ptr<Face>> faces; // opened when their first letter is needed, but for the first two
    std::unordered_map<std::uint64_t, Source> sources;
    std::unordered_map<std::uint64_t, Glyph> glyphs;
    std::vector<Page> filled;
};

// Hebrew and Arabic run to the left, and Arabic letters join. Writes the joined forms into the letters; odd levels run left.
std::vector<std::int8_t> joinLetters(std::vector<char32_t>& letters);
char32_t nextLetter(std::string_view& text); // takes one character off the front of UTF-8 text
