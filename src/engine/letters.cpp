#include "letters.h"

#include "json.h"
#include "packed_file.h"
#include "resources.h"
#include "services.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <initializer_list>
#include <iterator>
#include <sstream>
#include <utility>

#include <fribidi.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb-ft.h>

namespace {
constexpr int OWN_FONTS = 2; // the first of them

struct FontFile { // as Fonts/fonts.json tells
    std::string file;
    float bolder = 0;
    std::vector<std::pair<char32_t, char32_t>> letters; // the first and the last of each row that it has
    template <class J> void json(J& j) {
        j("file", file);
        j("bolder", bolder);
    }
    bool has(char32_t letter) const {
        const auto next = std::ranges::upper_bound(letters, letter, {}, [](const auto& row) { return row.first; });
        return next != letters.begin() && letter <= std::prev(next)->second;
    }
};

const std::vector<FontFile>& fontFiles() {
    static const std::vector<FontFile> files = [] {
        std::vector<FontFile> read;
        const auto fault = readJson(resources::text("Fonts/fonts").value_or(""), read);
        if (fault || read.size() < OWN_FONTS) engine().log.error("There are no letters: Fonts/fonts.json is missing or wrong.");
        read.resize(std::max<std::size_t>(read.size(), OWN_FONTS));
        std::istringstream lines(resources::text("Fonts/letters").value_or("")); // one a font, as "20-7e a0"
        std::string line, row;
        for (FontFile& font : read)
            for (std::istringstream rows(std::getline(lines, line) ? line : ""); rows >> row;) {
                const std::size_t dash = row.find('-');
                const auto letter = [](const std::string& hex) {
                    return static_cast<char32_t>(std::strtoul(hex.c_str(), nullptr, 16));
                };
                font.letters.push_back({letter(row), letter(dash == std::string::npos ? row : row.substr(dash + 1))});
            }
        return read;
    }();
    return files;
}

bool isUnseen(char32_t letter) { // it only tells how its neighbours belong together, or what they look like
    return letter == 0xad || letter == 0x61c || (letter >= 0x180b && letter <= 0x180e) ||
           (letter >= 0x200b && letter <= 0x200f) || (letter >= 0x202a && letter <= 0x202e) ||
           (letter >= 0x2060 && letter <= 0x206f) || (letter >= 0xfe00 && letter <= 0xfe0f) || letter == 0xfeff ||
           (letter >= 0xfff0 && letter <= 0xfff8) || (letter >= 0x1d173 && letter <= 0x1d17a) ||
           (letter >= 0xe0000 && letter <= 0xe0fff);
}

bool isMark(char32_t letter) { // on the letter before it
    const auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), letter);
    return isUnseen(letter) || kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
           kind == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK || kind == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK;
}

constexpr char32_t UNSEEN = 0xfe0f;       // one of these
constexpr char32_t COENG = 0x17d2;        // puts the next letter below the last one, in Khmer
constexpr int MOST_MARKS = 8;             // on one letter: no name may cover the screen, nor hold the game while it is shaped
constexpr std::size_t LONGEST_RUN = 1000; // letters shaped at once: a syllable without end takes minutes, or ends the game
constexpr float STROKES[] = {.02f, .05f, .22f};
constexpr float STEP = 1.26f; // between two sizes in which letters are drawn: a third of a doubling
constexpr float SMALLEST = 12, LARGEST = 200;
constexpr float ONE = 64; // FreeType's outlines count in 64ths of a pixel

FT_Library library() {
    static FT_Library one = [] {
        FT_Library created = nullptr;
        FT_Init_FreeType(&created);
        return created;
    }();
    return one;
}

struct Mask { // one letter's coverage, rows from the top
    int left = 0, top = 0, width = 0, height = 0;
    std::vector<std::uint8_t> bytes;
};

void addTo(Mask& mask, FT_Outline& outline) {
    std::vector<std::uint8_t> bytes(mask.bytes.size());
    FT_Bitmap bitmap{};
    bitmap.rows = static_cast<unsigned>(mask.height);
    bitmap.width = static_cast<unsigned>(mask.width);
    bitmap.pitch = mask.width;
    bitmap.buffer = bytes.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    const FT_Pos right = -mask.left * 64, up = (mask.height - mask.top) * 64;
    FT_Outline_Translate(&outline, right, up);
    FT_Outline_Get_Bitmap(library(), &outline, &bitmap);
    FT_Outline_Translate(&outline, -right, -up);
    for (std::size_t i = 0; i < bytes.size(); ++i) mask.bytes[i] = std::max(mask.bytes[i], bytes[i]);
}

// Strokes each piece of an outline for itself: offset whole, narrow counters would turn inside out and leave holes.
struct Pieces {
    FT_Stroker stroker;
    FT_Vector last;
    static int moveTo(const FT_Vector* to, void* self) { return static_cast<Pieces*>(self)->last = *to, 0; }
    template <class Draw> int piece(std::initializer_list<FT_Vector> way, Draw draw) {
        FT_Vector start = last;
        bool hasLength = false; // FreeType crashes on a piece without any, and some fonts have such
        for (const FT_Vector& point : way) {
            hasLength |= std::abs(point.x - last.x) > 1 || std::abs(point.y - last.y) > 1;
            last = point;
        }
        if (!hasLength) return 0;
        FT_Stroker_BeginSubPath(stroker, &start, true);
        draw();
        FT_Stroker_EndSubPath(stroker);
        return 0;
    }
    static int lineTo(const FT_Vector* to, void* self) {
        auto& pieces = *static_cast<Pieces*>(self);
        FT_Vector end = *to;
        return pieces.piece({end}, [&] { FT_Stroker_LineTo(pieces.stroker, &end); });
    }
    static int conicTo(const FT_Vector* control, const FT_Vector* to, void* self) {
        auto& pieces = *static_cast<Pieces*>(self);
        FT_Vector bend = *control, end = *to;
        return pieces.piece({bend, end}, [&] { FT_Stroker_ConicTo(pieces.stroker, &bend, &end); });
    }
    static int cubicTo(const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* self) {
        auto& pieces = *static_cast<Pieces*>(self);
        FT_Vector one = *first, two = *second, end = *to;
        return pieces.piece({one, two, end}, [&] { FT_Stroker_CubicTo(pieces.stroker, &one, &two, &end); });
    }
};

Mask maskOf(FT_Outline& shape, float stroke) {
    FT_BBox box;
    FT_Outline_Get_CBox(&shape, &box);
    const int edge = static_cast<int>(std::ceil(stroke)) + 1;
    Mask mask;
    mask.left = static_cast<int>(std::floor(box.xMin / ONE)) - edge;
    mask.top = static_cast<int>(std::ceil(box.yMax / ONE)) + edge;
    mask.width = static_cast<int>(std::ceil(box.xMax / ONE)) + edge - mask.left;
    mask.height = mask.top - (static_cast<int>(std::floor(box.yMin / ONE)) - edge);
    mask.bytes.resize(static_cast<std::size_t>(mask.width) * mask.height);
    addTo(mask, shape);
    if (stroke == 0) return mask;

    Pieces pieces{};
    FT_Stroker_New(library(), &pieces.stroker);
    FT_Stroker_Set(pieces.stroker, static_cast<FT_Fixed>(stroke * ONE), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    const FT_Outline_Funcs walk{Pieces::moveTo, Pieces::lineTo, Pieces::conicTo, Pieces::cubicTo, 0, 0};
    FT_Outline_Decompose(&shape, &walk, &pieces);
    FT_UInt points = 0, contours = 0;
    FT_Stroker_GetCounts(pieces.stroker, &points, &contours);
    FT_Outline rim;
    if (FT_Outline_New(library(), points, static_cast<FT_Int>(contours), &rim) == 0) {
        rim.n_points = rim.n_contours = 0;
        FT_Stroker_Export(pieces.stroker, &rim);
        addTo(mask, rim);
        FT_Outline_Done(library(), &rim);
    }
    FT_Stroker_Done(pieces.stroker);
    return mask;
}
}

struct Letters::Face {
    PackedFile file; // what the others read
    FT_StreamRec stream{};
    FT_Face drawer = nullptr;
    hb_font_t* shaper = nullptr;
    float em = 1, capital = .7f, line = 1.25f, bolder;
    explicit Face(const FontFile& from) : file(resources::folder() + "/Fonts/" + from.file + ".zst"), bolder(from.bolder) {
        stream.size = file.size();
        stream.descriptor.pointer = &file;
        stream.read = [](FT_Stream from, unsigned long place, unsigned char* to, unsigned long count) -> unsigned long {
            return static_cast<PackedFile*>(from->descriptor.pointer)->read(place, to, count);
        };
        FT_Open_Args opened{};
        opened.flags = FT_OPEN_STREAM;
        opened.stream = &stream;
        if (file.size() == 0 || FT_Open_Face(library(), &opened, 0, &drawer) != 0) {
            engine().log.error("The font " + from.file + " is missing: its letters are not shown.");
            drawer = nullptr;
            shaper = hb_font_get_empty();
            return;
        }
        hb_face_t* const face = hb_ft_face_create(drawer, nullptr);
        shaper = hb_font_create(face);
        em = static_cast<float>(hb_face_get_upem(face));
        hb_face_destroy(face); // the shaper keeps it
        line = static_cast<float>(drawer->ascender - drawer->descender) / em;
        if (FT_Load_Char(drawer, 'H', FT_LOAD_NO_SCALE) == 0)
            capital = static_cast<float>(drawer->glyph->metrics.horiBearingY) / em;
    }
    ~Face() {
        hb_font_destroy(shaper);
        FT_Done_Face(drawer);
    }
};

Letters::Letters() : faces(fontFiles().size()) {
    // The first page begins with what plain areas, lines and trails are drawn with.
    roomFor(BAND + 2 * WHITE, BAND_HEIGHT);
    const auto fill = [&](int left, int right, auto strength) {
        for (int y = 0; y < BAND_HEIGHT; ++y)
            for (int x = left; x < right; ++x) {
                std::uint8_t* pixel = &filled.front().pixels.bytes[4 * (static_cast<std::size_t>(y) * PAGE + x)];
                std::fill(pixel, pixel + 4, static_cast<std::uint8_t>(255 * strength(y)));
            }
    };
    fill(0, 2 * WHITE, [](int) { return 1; });
    fill(BAND - 2, BAND + 2 * WHITE, [](int y) { return std::min({1.f, y / 3.f, (BAND_HEIGHT - 1 - y) / 3.f}); });
}

Letters::~Letters() = default;

Letters& Letters::all() {
    static Letters one;
    return one;
}

Letters::Face& Letters::face(int font) {
    if (!faces[font]) faces[font] = std::make_unique<Face>(fontFiles()[font]);
    return *faces[font];
}

// The first font that has a letter with all of its marks.
int Letters::fontOf(int own, std::span<const char32_t> letters) {
    // Our fonts know some Greek letters as signs of mathematics only: a word is not mixed of two fonts.
    const bool isGreek = letters[0] >= 0x370 && letters[0] <= 0x3ff;
    const auto has = [&](int font) {
        return std::ranges::all_of(letters, [&](char32_t c) { return isUnseen(c) || fontFiles()[font].has(c); });
    };
    if (!isGreek && has(own)) return own;
    for (int font = isGreek ? OWN_FONTS : 0; font < static_cast<int>(faces.size()); ++font)
        if (has(font)) return font;
    if (letters.size() > 1) return fontOf(own, letters.first(1));
    if (unknown.insert(letters[0]).second)
        engine().log.warning("No font has the letter " + std::to_string(static_cast<std::uint32_t>(letters[0])) +
                             "; a box stands for it");
    return static_cast<int>(Text::Font::TEXT);
}

std::vector<Letters::Shape> Letters::shape(Text::Font own, std::vector<char32_t> letters,
                                           const std::vector<std::int8_t>& levels) {
    const hb_feature_t apart{HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u}; // in fields a cursor stands between f and i
    static hb_buffer_t* const buffer = hb_buffer_create();
    char32_t last = 0;
    for (int marks = 0; char32_t& letter : letters) {
        const bool isSkinTone = letter >= 0x1f3fb && letter <= 0x1f3ff; // our emoji have one only
        if (letter == U'\n') letter = U' ';
        if (letter < U' ' || isSkinTone) letter = UNSEEN;
        if (isMark(letter))
            ++marks;
        else if (last != COENG)
            marks = 0;
        if (marks > MOST_MARKS) letter = UNSEEN;
        last = letter;
    }
    std::vector<int> fonts(letters.size());
    for (std::size_t begin = 0, end; begin < letters.size(); begin = end) {
        for (end = begin + 1; end < letters.size() && isMark(letters[end]);) ++end;
        std::fill_n(fonts.begin() + begin, end - begin,
                    fontOf(static_cast<int>(own), std::span(letters).subspan(begin, end - begin)));
    }
    std::vector<Shape> shapes;
    for (std::size_t begin = 0, end; begin < letters.size(); begin = end) {
        const int font = fonts[begin];
        const auto goesOn = [&] { return end - begin < LONGEST_RUN || isMark(letters[end]); };
        for (end = begin + 1; end < letters.size() && fonts[end] == font && levels[end] == levels[begin] && goesOn();) ++end;
        hb_buffer_clear_contents(buffer);
        hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(letters.data()), static_cast<int>(letters.size()),
                            static_cast<unsigned>(begin), static_cast<int>(end - begin));
        hb_buffer_set_direction(buffer, levels[begin] % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(face(font).shaper, buffer, &apart, font < OWN_FONTS ? 1 : 0);
        unsigned count = 0;
        const hb_glyph_info_t* const made = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer, &count);
        const auto share = [&](hb_position_t length) { return static_cast<float>(length) / face(font).em; };
        for (unsigned i = 0; i < count; ++i) {
            const Vec2 offset{share(places[i].x_offset), share(places[i].y_offset)};
            shapes.push_back({made[i].cluster, font, made[i].codepoint, offset, share(places[i].x_advance)});
        }
    }
    return shapes;
}

float Letters::capital(Text::Font font) { return face(static_cast<int>(font)).capital; }
float Letters::line(Text::Font font) { return face(static_cast<int>(font)).line; }

int Letters::step(float pixels) {
    return static_cast<int>(std::ceil(std::log(std::clamp(pixels, SMALLEST, LARGEST) / SMALLEST) / std::log(STEP) - .01f));
}

const Letters::Glyph* Letters::glyph(const Shape& shape, int step, Look look) {
    const std::uint64_t key = std::uint64_t{shape.number} << 32 | static_cast<std::uint64_t>(shape.font) << 16 |
                              static_cast<std::uint64_t>(step) << 8 | static_cast<std::uint64_t>(look);
    const auto [place, isNew] = glyphs.try_emplace(key);
    Glyph& glyph = place->second;
    if (const Face& from = face(shape.font); isNew && from.drawer) {
        const float pixels = std::round(SMALLEST * std::pow(STEP, static_cast<float>(step)));
        const bool isPainted = FT_HAS_COLOR(from.drawer);
        if (!isPainted)
            glyph = draw(from, shape.number, pixels, look);
        else if (look != Look::UNDER)
            glyph = paint(from, shape.number, pixels);
    }
    return glyph.width > 0 ? &glyph : nullptr;
}

Letters::Glyph Letters::draw(const Face& from, std::uint32_t number, float pixels, Look look) {
    FT_Set_Char_Size(from.drawer, 0, static_cast<FT_F26Dot6>(pixels * ONE), 72, 72);
    FT_Outline& outline = from.drawer->glyph->outline;
    if (FT_Load_Glyph(from.drawer, number, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 || outline.n_points == 0) return {};
    if (from.bolder > 0) FT_Outline_Embolden(&outline, static_cast<FT_Pos>(from.bolder * pixels * ONE));
    float stroke = STROKES[static_cast<int>(look)];
    if (look != Look::UNDER) stroke = std::max(stroke - from.bolder, 0.f); // with both, Chinese letters would fill up
    const Mask mask = maskOf(outline, stroke / 2 * pixels);
    return keep(mask.left, mask.top, mask.width, mask.height, pixels,
                [&](int x, int y, int) { return mask.bytes[static_cast<std::size_t>(y) * mask.width + x]; });
}

// Emoji are pictures of one size: halved here until the screen can do the rest.
Letters::Glyph Letters::paint(const Face& from, std::uint32_t number, float pixels) {
    if (FT_Select_Size(from.drawer, 0) != 0 || FT_Load_Glyph(from.drawer, number, FT_LOAD_COLOR) != 0) return {};
    const FT_GlyphSlot glyph = from.drawer->glyph;
    const FT_Bitmap& picture = glyph->bitmap;
    if (picture.pixel_mode != FT_PIXEL_MODE_BGRA) return {};
    const int size = from.drawer->size->metrics.y_ppem;
    int share = 1;
    while (static_cast<float>(size) >= pixels * 2 * static_cast<float>(share)) share *= 2;
    const auto colours = [&](int x, int y, int colour) {
        constexpr int PLACES[] = {2, 1, 0, 3}; // blue comes first
        int sum = 0;
        for (int row = y * share; row < (y + 1) * share; ++row)
            for (int column = x * share; column < (x + 1) * share; ++column)
                sum += picture.buffer[row * picture.pitch + 4 * column + PLACES[colour]];
        return sum / (share * share);
    };
    Glyph made = keep(glyph->bitmap_left / share, glyph->bitmap_top / share, static_cast<int>(picture.width) / share,
                      static_cast<int>(picture.rows) / share, static_cast<float>(size) / static_cast<float>(share), colours);
    made.isPainted = true;
    return made;
}

template <class Colours> Letters::Glyph Letters::keep(int left, int top, int width, int height, float size, Colours colours) {
    const Room room = roomFor(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            for (int colour = 0; colour < 4; ++colour)
                filled[room.page].pixels.bytes[4 * (static_cast<std::size_t>(room.y + y) * PAGE + room.x + x) + colour] =
                    static_cast<std::uint8_t>(colours(x, y, colour));
    const auto number = [](int whole) { return static_cast<float>(whole); };
    const Area box{{number(left) / size, number(top - height) / size}, {number(width) / size, number(height) / size}};
    return {box, room.page, number(room.x), number(room.y), number(width), number(height)};
}

Letters::Room Letters::roomFor(int width, int height) {
    if (!filled.empty() && filled.back().x + width >= PAGE) { // the next row
        Page& page = filled.back();
        page.x = 0;
        page.y += std::exchange(page.row, 0);
    }
    if (filled.empty() || filled.back().y + height >= PAGE)
        filled.push_back({{PAGE, PAGE, std::vector<std::uint8_t>(std::size_t{4} * PAGE * PAGE)}});
    Page& page = filled.back();
    const Room room{static_cast<int>(filled.size() - 1), page.x, page.y};
    page.x += width + 1;
    page.row = std::max(page.row, height + 1);
    page.changedFrom = page.changedTo == 0 ? page.y : std::min(page.changedFrom, page.y);
    page.changedTo = std::max(page.changedTo, page.y + height);
    return room;
}

std::vector<std::int8_t> levelsOf(const std::vector<char32_t>& letters) {
    std::vector<std::int8_t> levels(letters.size());
    const auto runsLeft = [](char32_t c) { return (c >= 0x590 && c <= 0x8ff) || (c >= 0xfb1d && c <= 0xfefc); };
    if (std::ranges::none_of(letters, runsLeft)) return levels;
    static_assert(sizeof(FriBidiChar) == sizeof(char32_t) && sizeof(FriBidiLevel) == sizeof(std::int8_t));
    const auto* const text = reinterpret_cast<const FriBidiChar*>(letters.data());
    const auto count = static_cast<FriBidiStrIndex>(letters.size());
    std::vector<FriBidiCharType> types(letters.size());
    std::vector<FriBidiBracketType> brackets(letters.size());
    FriBidiParType direction = FRIBIDI_PAR_ON;
    fribidi_get_bidi_types(text, count, types.data());
    fribidi_get_bracket_types(text, count, types.data(), brackets.data());
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data()) == 0)
        std::ranges::fill(levels, 0);
    return levels;
}

char32_t nextLetter(std::string_view& text) {
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(0);
    const std::size_t length = first < 0x80 ? 1 : first >= 0xf0 ? 4 : first >= 0xe0 ? 3 : first >= 0xc0 ? 2 : 1;
    char32_t letter = length == 1 ? first : first & (0x7f >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if (i >= text.size() || (byte(i) & 0xc0) != 0x80) {
            text.remove_prefix(1);
            return U'?';
        }
        letter = letter << 6 | (byte(i) & 0x3f);
    }
    text.remove_prefix(length);
    return first >= 0x80 && length == 1 ? U'?' : letter;
}
