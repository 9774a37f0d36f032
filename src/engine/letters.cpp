#include "letters.h"

#include "json.h"
#include "resources.h"
#include "services.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <initializer_list>
#include <utility>

#include <fribidi.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace {
constexpr int OWN_FONTS = 2; // the first of them

struct FontFile { // as Fonts/fonts.json tells
    std::string file, only;
    float bolder = 0;
    template <class J> void json(J& j) {
        j("file", file);
        j("only", only);
        j("bolder", bolder);
    }
};

const std::vector<FontFile>& fontFiles() {
    static const std::vector<FontFile> files = [] {
        std::vector<FontFile> read;
        const auto fault = readJson(resources::text("Fonts/fonts").value_or(""), read);
        if (fault || read.size() < OWN_FONTS) engine().log.error("There are no letters: Fonts/fonts.json is missing or wrong.");
        read.resize(std::max<std::size_t>(read.size(), OWN_FONTS));
        return read;
    }();
    return files;
}

bool isUnseen(char32_t letter) { // it only tells how its neighbours belong together
    return letter < U' ' || (letter >= 0x200b && letter <= 0x200f) || (letter >= 0x202a && letter <= 0x202e) ||
           (letter >= 0x2060 && letter <= 0x206f) || (letter >= 0xfe00 && letter <= 0xfe0f) || letter == 0xfeff;
}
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

Mask draw(FT_Outline& shape, float stroke) {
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
    FT_Face font = nullptr;
    char32_t first = 0, last = 0x10ffff; // it is asked for
    float em = 1, capital = .7f, line = 1.25f, bolder;
    explicit Face(const FontFile& from) : bolder(from.bolder) {
        if (FT_New_Face(library(), (resources::folder() + "/Fonts/" + from.file).c_str(), 0, &font) != 0) {
            engine().log.error("The font " + from.file + " is missing: its letters are not shown.");
            font = nullptr;
            return;
        }
        if (std::string_view only = from.only; !only.empty()) first = nextLetter(only), last = nextLetter(only);
        em = font->units_per_EM;
        line = static_cast<float>(font->ascender - font->descender) / em;
        if (FT_Load_Char(font, 'H', FT_LOAD_NO_SCALE) == 0) capital = static_cast<float>(font->glyph->metrics.horiBearingY) / em;
    }
    ~Face() {
        if (font) FT_Done_Face(font);
    }
};

Letters::Letters() : faces(fontFiles().size()) {
    for (int i = 0; i < OWN_FONTS; ++i) faces[i] = std::make_unique<Face>(fontFiles()[i]);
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

const Letters::Source& Letters::source(Text::Font font, char32_t letter) {
    const auto [known, isNew] = sources.try_emplace(std::uint64_t{letter} << 1 | static_cast<std::uint64_t>(font));
    if (isNew) known->second = find(font, letter);
    return known->second;
}

Letters::Source Letters::find(Text::Font font, char32_t letter) {
    const auto from = [&](Face& face) {
        Source found{&face, face.font ? FT_Get_Char_Index(face.font, letter) : 0};
        if (face.font && FT_Load_Glyph(face.font, found.number, FT_LOAD_NO_SCALE) == 0)
            found.advance = static_cast<float>(face.font->glyph->metrics.horiAdvance) / face.em;
        return found;
    };
    if (isUnseen(letter)) return {};
    // Our fonts know some Greek letters as signs of mathematics only: a word is not mixed of two fonts.
    const bool isGreek = letter >= 0x370 && letter <= 0x3ff;
    if (const Source own = from(face(font)); own.number && !isGreek) return own;
    for (std::size_t i = isGreek ? OWN_FONTS : 0; i < faces.size(); ++i) {
        if (!faces[i]) faces[i] = std::make_unique<Face>(fontFiles()[i]);
        if (letter < faces[i]->first || letter > faces[i]->last) continue;
        if (const Source other = from(*faces[i]); other.number) return other;
    }
    engine().log.warning("No font has the letter " + std::to_string(static_cast<std::uint32_t>(letter)) +
                         "; a box stands for it");
    return from(face(Text::Font::TEXT));
}

float Letters::advance(Text::Font font, char32_t letter, char32_t next) {
    const Source from = source(font, letter);
    if (!from.face || !next || !from.face->font || !FT_HAS_KERNING(from.face->font)) return from.advance;
    const Source to = source(font, next);
    FT_Vector closer{};
    if (to.face == from.face) FT_Get_Kerning(from.face->font, from.number, to.number, FT_KERNING_UNSCALED, &closer);
    return from.advance + static_cast<float>(closer.x) / from.face->em;
}

float Letters::capital(Text::Font font) { return face(font).capital; }
float Letters::line(Text::Font font) { return face(font).line; }

int Letters::step(float pixels) {
    return static_cast<int>(std::ceil(std::log(std::clamp(pixels, SMALLEST, LARGEST) / SMALLEST) / std::log(STEP) - .01f));
}

const Letters::Glyph* Letters::glyph(Text::Font which, int step, Look look, char32_t letter) {
    const std::uint64_t key = std::uint64_t{letter} << 16 | static_cast<std::uint64_t>(step) << 8 |
                              static_cast<std::uint64_t>(look) << 4 | static_cast<std::uint64_t>(which);
    const auto [place, isNew] = glyphs.try_emplace(key);
    Glyph& glyph = place->second;
    const Source from = isNew ? source(which, letter) : Source{};
    if (FT_Face font = from.face ? from.face->font : nullptr) {
        const float pixels = std::round(SMALLEST * std::pow(STEP, static_cast<float>(step)));
        FT_Set_Char_Size(font, 0, static_cast<FT_F26Dot6>(pixels * ONE), 72, 72);
        if (FT_Load_Glyph(font, from.number, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 || font->glyph->outline.n_points == 0)
            return nullptr;
        if (from.face->bolder > 0)
            FT_Outline_Embolden(&font->glyph->outline, static_cast<FT_Pos>(from.face->bolder * pixels * ONE));
        const Mask mask = draw(font->glyph->outline, STROKES[static_cast<int>(look)] / 2 * pixels);

        const Room room = roomFor(mask.width, mask.height);
        glyph.page = room.page;
        glyph.x = static_cast<float>(room.x);
        glyph.y = static_cast<float>(room.y);
        glyph.width = static_cast<float>(mask.width);
        glyph.height = static_cast<float>(mask.height);
        glyph.box = {{mask.left / pixels, (mask.top - mask.height) / pixels}, {mask.width / pixels, mask.height / pixels}};
        for (int y = 0; y < mask.height; ++y)
            for (int x = 0; x < mask.width; ++x) {
                const std::size_t at = static_cast<std::size_t>(room.y + y) * PAGE + room.x + x;
                std::fill_n(&filled[room.page].pixels.bytes[4 * at], 4, mask.bytes[static_cast<std::size_t>(y) * mask.width + x]);
            }
    }
    return glyph.width > 0 ? &glyph : nullptr;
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

std::vector<std::int8_t> joinLetters(std::vector<char32_t>& letters) {
    std::vector<std::int8_t> levels(letters.size());
    const auto runsLeft = [](char32_t c) { return (c >= 0x590 && c <= 0x8ff) || (c >= 0xfb1d && c <= 0xfefc); };
    if (std::ranges::none_of(letters, runsLeft)) return levels;
    static_assert(sizeof(FriBidiChar) == sizeof(char32_t) && sizeof(FriBidiLevel) == sizeof(std::int8_t));
    auto* const text = reinterpret_cast<FriBidiChar*>(letters.data());
    const auto count = static_cast<FriBidiStrIndex>(letters.size());
    std::vector<FriBidiCharType> types(letters.size());
    std::vector<FriBidiBracketType> brackets(letters.size());
    std::vector<FriBidiJoiningType> joins(letters.size());
    FriBidiParType direction = FRIBIDI_PAR_ON;
    fribidi_get_bidi_types(text, count, types.data());
    fribidi_get_bracket_types(text, count, types.data(), brackets.data());
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data()) == 0) return levels;
    fribidi_get_joining_types(text, count, joins.data());
    fribidi_join_arabic(types.data(), count, levels.data(), joins.data());
    fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), count, joins.data(), text);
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
