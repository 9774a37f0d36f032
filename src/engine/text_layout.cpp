#include "layout.h"
#include "painter.h"
#include "resources.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <functional>

#include <thai/thwbrk.h>

namespace {
constexpr float SMALLEST_SHARE = .6f; // of its size, down to which a text shrinks
constexpr float SHRINK_STEP = .95f;
constexpr float UNDER_DROP = .05f;       // how far the dark text lies below, share of the size
constexpr std::string_view LESS = "</>"; // shown as "<", whatever follows
constexpr float WORLD_SIZE = 100;        // a text of this size, without a Rect, is one unit high

struct Named {
    std::string_view name;
    std::uint32_t value;
};
constexpr Named COLOURS[] = {{"white", 0xffffff},  {"black", 0x000000}, {"red", 0xf0282f},     {"yellow", 0xffc21c},
                             {"blue", 0x1c82f0},   {"green", 0x3bae2c}, {"magenta", 0x8c4af4}, {"pink", 0xff63b0},
                             {"orange", 0xff841e}, {"grey", 0x9aaac4},  {"cyan", 0x1fb3ac},    {"brown", 0x9a5e2c}};

std::optional<Colour> colourOf(std::string_view text) {
    std::uint32_t value = 0;
    if (text.starts_with('#') && (text.size() == 7 || text.size() == 9)) {
        const auto [end, fault] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
        if (fault != std::errc{} || end != text.data() + text.size()) return std::nullopt;
        if (text.size() == 7) value = value << 8 | 0xff;
    } else {
        const auto* named = std::ranges::find(COLOURS, text, &Named::name);
        if (named == std::end(COLOURS)) return std::nullopt;
        value = named->value << 8 | 0xff;
    }
    const auto part = [&](int shift) { return static_cast<float>(value >> shift & 0xff) / 255; };
    return Colour{part(24), part(16), part(8), part(0)};
}

struct Style {
    std::optional<Colour> colour;
    float scale = 1;
};

struct Letter {
    char32_t code;
    Style style;
    std::int8_t level = 0;                  // odd: it runs to the left
    bool beginsWord = false;                // of Thai: no blank tells it
    std::size_t firstShape = 0, shapes = 0; // none: it became part of another letter
    float advance = 0;                      // share of its size
    Vec2 pen{};
    float begin = 0; // where a cursor before it stands
};

// Takes a tag off the front; what is none stays.
bool takeTag(std::string_view& text, std::vector<std::pair<std::string_view, Style>>& open, float size) {
    const std::size_t end = text.find('>');
    if (!text.starts_with('<') || end == std::string_view::npos) return false;
    std::string_view tag = text.substr(1, end - 1);
    const bool closes = tag.starts_with('/');
    if (closes) tag.remove_prefix(1);
    const std::size_t equals = tag.find('=');
    const std::string_view name = tag.substr(0, equals), value = equals == tag.npos ? "" : tag.substr(equals + 1);
    Style style = open.back().second;
    if (closes) {
        if (open.size() < 2 || open.back().first != name) return false;
        open.pop_back();
    } else {
        if (name == "color") {
            style.colour = colourOf(value);
            if (!style.colour) return false;
        } else if (name == "size") {
            float given = 0;
            if (std::from_chars(value.data(), value.data() + value.size(), given).ec != std::errc{}) return false;
            style.scale = given / size;
        } else if (name != "b" && name != "i") { // the fonts have one weight each
            return false;
        }
        open.emplace_back(name, style);
    }
    text.remove_prefix(end + 1);
    return true;
}

std::vector<Letter> lettersOf(std::string_view text, bool markup, float size) {
    std::vector<Letter> letters;
    std::vector<std::pair<std::string_view, Style>> open{{"", Style{}}};
    while (!text.empty()) {
        if (markup && takeTag(text, open, size)) continue;
        const bool isLess = markup && text.starts_with(LESS);
        letters.push_back({nextLetter(text), open.back().second});
        if (isLess) text.remove_prefix(LESS.size() - 1);
    }
    return letters;
}

// Chinese, Japanese and Thai have no blanks between words.

bool isThai(char32_t letter) { return letter >= 0xe00 && letter <= 0xe7f; }

void findThaiWords(std::vector<Letter>& letters) {
    if (std::ranges::none_of(letters, isThai, &Letter::code)) return;
    static ThBrk* const dictionary = th_brk_new((resources::folder() + "/Fonts/thai/thbrk.tri").c_str());
    if (!dictionary) return;
    std::wstring text;
    for (const Letter& letter : letters) text += static_cast<wchar_t>(letter.code);
    std::vector<int> words(letters.size());
    const int count = th_brk_wc_find_breaks(dictionary, text.c_str(), words.data(), words.size());
    for (int i = 0; i < count; ++i) letters[words[i]].beginsWord = true;
}

// In the other two a row may begin with any letter, but for some.
bool mayPart(const Letter& last, const Letter& next) {
    constexpr std::u32string_view
        NEVER_FIRST = U"!%),.:;?]}…’”‼、。々〉》」』】〕〗〜゛゜ゝゞ・ーヽヾ！％），．：；？］｝～ぁぃぅぇぉっゃゅょゎゕゖ"
                      U"ァィゥェォッャュョヮヵヶ",
        NEVER_LAST = U"([{‘“〈《「『【〔〖（［｛";
    const auto isPartable = [](char32_t c) {
        return isThai(c) || (c >= 0x2e80 && c <= 0x9fff) || (c >= 0xf900 && c <= 0xfaff) || (c >= 0xff00 && c <= 0xff9f) ||
               (c >= 0x20000 && c <= 0x3ffff);
    };
    if (isThai(last.code) && isThai(next.code)) return next.beginsWord;
    return (isPartable(last.code) || isPartable(next.code)) && NEVER_FIRST.find(next.code) == NEVER_FIRST.npos &&
           NEVER_LAST.find(last.code) == NEVER_LAST.npos;
}

// The letters of a row from left to right.
std::vector<Letter*> inSight(std::vector<Letter>& letters, std::size_t begin, std::size_t end) {
    std::vector<Letter*> row;
    int highest = 0;
    for (std::size_t i = begin; i < end; ++i) {
        row.push_back(&letters[i]);
        highest = std::max<int>(highest, letters[i].level);
    }
    for (int level = highest; level > 0; --level) // each stretch that runs against its surroundings is turned round
        for (auto from = row.begin(); from != row.end();) {
            const auto runs = [&](const Letter* letter) { return letter->level >= level; };
            from = std::find_if(from, row.end(), runs);
            const auto to = std::find_if_not(from, row.end(), runs);
            std::reverse(from, to);
            from = to;
        }
    return row;
}
}

std::string Text::plain(std::string_view words) {
    std::string all;
    for (const char c : words) c == '<' ? all += LESS : all += c;
    return all;
}

struct Text::Layout {
    struct Key {
        std::string text;
        float size;
        bool markup, shrinks, wraps;
        Font font;
        Side side;
        Height height;
        Area room;
        bool isBoxed;
        bool is(const Text& t, Area area, bool boxed) const {
            return size == t.size && markup == t.markup && shrinks == t.shrinks && wraps == t.wraps && font == t.font &&
                   side == t.side && height == t.height && isBoxed == boxed && room.size == area.size && room.from == area.from &&
                   text == t.text;
        }
    } key;
    float size = 0; // after shrinking, in own units
    Vec2 measured;
    Area box;
    std::vector<Letter> letters;
    std::vector<Letters::Shape> shapes;
    struct Ink { // a shape as it is drawn: all that a picture needs lies together
        Letters::Glyph glyph;
        Vec2 pen;
        float size;
        std::optional<Colour> colour; // of its own
    };
    Vec2 end;                     // the pen behind the last letter
    float tallest = 1;            // of their own scales
    int step = -1, tallStep = -1; // in which the letters below are drawn
    bool isLifted = false;        // "under" is filled
    std::vector<Ink> fat, under;

    struct Row {
        std::size_t begin, end;
        float width;
        bool cutsWord = false;
    };
    std::vector<Row> rows;
    void shape();
    void breakRows(); // where words end, if they can
    bool fits() const;
    void shorten();
    bool isShortened = false;
    void place();
    std::vector<Ink> ink(float pixels, Letters::Look look) const;
};

void Text::Layout::shape() {
    std::vector<char32_t> codes;
    for (const Letter& letter : letters) codes.push_back(letter.code);
    const std::vector<std::int8_t> levels = levelsOf(codes);
    shapes = Letters::all().shape(key.font, codes, levels);
    for (std::size_t i = 0; i < letters.size(); ++i) letters[i].level = levels[i], letters[i].shapes = 0, letters[i].advance = 0;
    for (std::size_t i = 0; i < shapes.size(); ++i) {
        Letter& letter = letters[shapes[i].letter];
        if (letter.shapes++ == 0) letter.firstShape = i;
        letter.advance += shapes[i].advance;
    }
}

void Text::Layout::breakRows() {
    rows.clear();
    const float width = key.isBoxed && key.wraps ? key.room.size.x : 1e9f;
    std::size_t begin = 0, next = 0; // where the row after this one may begin
    Row row{};                       // if it ends there
    float x = 0;
    for (std::size_t i = 0; i < letters.size(); ++i) {
        const char32_t code = letters[i].code;
        if (code == '\n') {
            rows.push_back({begin, i, x});
            begin = next = i + 1;
            x = 0;
            continue;
        }
        const bool isBlank = code == ' ';
        if (isBlank || (i > begin && letters[i].shapes > 0 && mayPart(letters[i - 1], letters[i]))) {
            row = {begin, i, x};
            next = isBlank ? i + 1 : i;
        }
        const float step = letters[i].advance * letters[i].style.scale * size;
        if (x + step > width && !isBlank && i > begin) {
            if (next == begin) row = {begin, next = i, x, true};
            rows.push_back(row);
            begin = next;
            i = begin - 1; // measured anew from there
            x = 0;
            continue;
        }
        x += step;
    }
    rows.push_back({begin, letters.size(), x});
}

bool Text::Layout::fits() const {
    const float line = Letters::all().line(key.font) * size;
    return line * static_cast<float>(rows.size()) <= std::max(key.room.size.y, line) &&
           std::ranges::all_of(rows, [&](const Row& row) { return row.width <= std::max(key.room.size.x, 0.f); });
}

// Keeps as many letters as have room with "…" behind them.
void Text::Layout::shorten() {
    const std::vector<Letter> whole = letters;
    const auto keep = [&](std::size_t count) {
        while (count > 0 && (whole[count - 1].code == ' ' || whole[count].shapes == 0)) --count; // those belong together
        letters.assign(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(count));
        letters.push_back({U'…', whole[count].style});
        shape();
        breakRows();
    };
    std::size_t kept = 0, tooMany = whole.size();
    while (tooMany - kept > 1) {
        const std::size_t middle = (kept + tooMany) / 2;
        keep(middle);
        (fits() ? kept : tooMany) = middle;
    }
    keep(kept);
}

void Text::Layout::place() {
    Letters& all = Letters::all();
    const float line = all.line(key.font) * size, capital = all.capital(key.font) * size;
    const float high = line * static_cast<float>(rows.size() - 1) + capital;
    measured = {0, line * static_cast<float>(rows.size())};
    for (const Row& row : rows) measured.x = std::max(measured.x, row.width);
    const Area room = key.room;
    const auto share = [](int place) { return static_cast<float>(place) / 2; }; // first, middle, last
    const float spareBelow = 1 - share(static_cast<int>(key.height));
    float y = room.from.y + (room.size.y - high) * spareBelow + high - capital;
    for (const Row& row : rows) {
        float x = room.from.x + (room.size.x - row.width) * share(static_cast<int>(key.side));
        end = {x, y};
        for (Letter* const seen : inSight(letters, row.begin, row.end)) {
            Letter& letter = *seen;
            letter.pen = {x, y};
            x += letter.advance * letter.style.scale * size;
            letter.begin = letter.level % 2 ? x : letter.pen.x;
            if (&letter == &letters[row.end - 1]) end = {letter.level % 2 ? letter.pen.x : x, y};
            tallest = std::max(tallest, letter.style.scale);
        }
        y -= line;
    }
    box = {{room.from.x + (room.size.x - measured.x) * share(static_cast<int>(key.side)), y + line - (line - capital) / 2},
           measured};
}

Text::Text() = default;
Text::~Text() = default;

const Text::Layout& Text::layout() const {
    const Rect* rect = Rect::of(&object());
    const Area room = rect ? rect->area() : Area{};
    if (made && made->key.is(*this, room, rect != nullptr)) return *made;
    made = std::make_unique<Layout>();
    made->key = {text, size, markup, shrinks, wraps, font, side, height, room, rect != nullptr};
    const float full = rect ? size : size / WORLD_SIZE;
    made->size = full;
    made->letters = lettersOf(text, markup, size);
    findThaiWords(made->letters);
    made->shape();
    made->breakRows();
    // A text that shrinks does so before one of its words breaks.
    const auto isCrammed = [&] { return !made->fits() || std::ranges::any_of(made->rows, &Layout::Row::cutsWord); };
    while (rect && shrinks && isCrammed() && made->size > full * SMALLEST_SHARE) {
        made->size = std::max(made->size * SHRINK_STEP, full * SMALLEST_SHARE);
        made->breakRows();
    }
    made->isShortened = rect && shrinks && !made->fits();
    if (made->isShortened) made->shorten();
    made->place();
    return *made;
}

Vec2 Text::measured() const { return layout().measured; }
bool Text::isWhole() const { return !layout().isShortened && (!object().get<Rect>() || layout().fits()); }
Vec2 Text::penAt(std::size_t letter) const {
    const Layout& all = layout();
    const Vec2 pen = letter < all.letters.size() ? Vec2{all.letters[letter].begin, all.letters[letter].pen.y} : all.end;
    return pen - Vec2{scrolled, 0};
}

std::size_t Text::letterAt(float x) const {
    std::size_t nearest = 0;
    for (std::size_t i = 1; i <= layout().letters.size(); ++i)
        if (std::abs(penAt(i).x - x) < std::abs(penAt(nearest).x - x)) nearest = i;
    return nearest;
}

float Text::capital() const { return Letters::all().capital(font) * layout().size; }
Area Text::ownArea() const { return layout().box; }

std::vector<Text::Layout::Ink> Text::Layout::ink(float pixels, Letters::Look look) const {
    std::vector<Ink> all;
    for (const Letter& letter : letters) {
        const float own = size * letter.style.scale;
        Vec2 pen = letter.pen;
        for (std::size_t i = letter.firstShape; i < letter.firstShape + letter.shapes; ++i) {
            const Letters::Shape& shape = shapes[i];
            if (const auto* glyph = Letters::all().glyph(shape, Letters::step(pixels * letter.style.scale), look))
                all.push_back({*glyph, pen + shape.offset * own, own, letter.style.colour});
            pen.x += shape.advance * own;
        }
    }
    return all;
}

void Text::paint(Painter& painter) const {
    layout();
    Layout& all = *made;
    if (!painter.isSeen(Rect::of(&object())
                            ? Area{all.box.from - Vec2{all.size, all.size}, all.box.size + Vec2{all.size, all.size} * 2}
                            : all.box))
        return;
    painter.number(static_cast<std::uint32_t>(std::hash<std::string>{}(text)) << 16); // other words don't slide
    const bool isLifted = under.a > 0;
    const float pixels = all.size * painter.pixels();
    const int step = Letters::step(pixels), tallStep = Letters::step(pixels * all.tallest);
    if (step != all.step || tallStep != all.tallStep || (isLifted && !all.isLifted)) {
        all.isLifted = isLifted;
        all.step = step;
        all.tallStep = tallStep;
        all.fat = all.ink(pixels, isLifted ? Letters::Look::FAT : Letters::Look::PLAIN);
        all.under = isLifted ? all.ink(pixels, Letters::Look::UNDER) : std::vector<Layout::Ink>{};
    }
    const auto draw = [&](const std::vector<Layout::Ink>& letters, Vec2 drop, Colour plain, bool isTagged) {
        for (const Layout::Ink& one : letters) {
            Colour shown = plain;
            if (isTagged && one.colour) shown = {one.colour->r, one.colour->g, one.colour->b, one.colour->a * plain.a};
            if (one.glyph.isPainted) shown = {1, 1, 1, shown.a};
            painter.letter(one.glyph, one.pen - drop - Vec2{scrolled, 0}, one.size, shown);
        }
    };
    if (isLifted) draw(all.under, {0, UNDER_DROP * all.size}, {under.r, under.g, under.b, under.a * colour.a}, false);
    draw(all.fat, {}, colour, true);
}
