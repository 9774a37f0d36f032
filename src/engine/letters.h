// Letters of the two fonts, and of others where those have none: shaped the same with and without a screen, drawn into pages
// as they are first used.
#pragma once

#include "pages.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

class Letters {
public:
    enum class Look { PLAIN, FAT, UNDER }; // strokes of 2 %, 5 % and 22 % of the size around it
    struct Glyph {
        Area box;                                  // from the pen on the base line, in shares of the font size, y up
        int page = 0;                              // of pages()
        float x = 0, y = 0, width = 0, height = 0; // on it, pixels
        bool isPainted = false;                    // it has colours of its own
    };
    struct Shape {          // what a font makes of a letter, or of several that belong together
        std::size_t letter; // the first of them
        int font;
        std::uint32_t number; // in that font
        Vec2 offset;          // from the pen, share of the size
        float advance;        // to the next pen
    };
    struct Page {
        PagePixels pixels;
        int x = 0, y = 0, row = 0;          // where the next letter goes, and how high its row is
        int changedFrom = 0, changedTo = 0; // rows that the screen hasn't seen yet
    };
    static Letters& all();
    // From left to right within each stretch of letters that run the same way.
    std::vector<Shape> shape(Text::Font font, std::vector<char32_t> letters, const std::vector<std::int8_t>& levels);
    float capital(Text::Font font);                              // height of a capital letter
    float line(Text::Font font);                                 // from base line to base line
    static int step(float pixels);                               // letters are drawn in steps of size
    const Glyph* glyph(const Shape& shape, int step, Look look); // stays where it is; none for blanks
    std::vector<Page>& pages() { return filled; }

    // On the first page: a white patch, and a band whose upper and lower edge fade away.
    static constexpr int PAGE = 1024, WHITE = 4, BAND = 12, BAND_HEIGHT = 16;
private:
    Letters();
    ~Letters();
    struct Face;
    Face& face(int font);
    int fontOf(int own, std::span<const char32_t> letters);
    Glyph draw(const Face& face, std::uint32_t number, float pixels, Look look);
    Glyph paint(const Face& face, std::uint32_t number, float pixels);
    template <class Colours> Glyph keep(int left, int top, int width, int height, float size, Colours colours);
    struct Room {
        int page, x, y;
    };
    Room roomFor(int width, int height);
    std::vector<std::unique_ptr<Face>> faces; // opened when they are first asked for a letter
    std::unordered_set<char32_t> unknown;     // those that no font has
    std::unordered_map<std::uint64_t, Glyph> glyphs;
    std::vector<Page> filled;
};

std::vector<std::int8_t> levelsOf(const std::vector<char32_t>& letters); // odd ones run to the left
char32_t nextLetter(std::string_view& text);                             // takes one character off the front of UTF-8 text
