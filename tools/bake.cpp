// Bakes the drawings in art/ to the atlas pages that the game loads.
//
//     bake ART_DIR CACHE_DIR RESOURCE_DIR
//
// ART_DIR/pictures.txt says which drawing is found where. Every drawing is rendered once and kept in CACHE_DIR until it
// changes, and so is every page. The result is RESOURCE_DIR/Pages.

#include "files.h"
#include "svg.h"

#include "engine/json.h"
#include "engine/picture_index.h"

#include <openssl/evp.h>
#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>
#include <webp/encode.h>
#include <zstd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cctype>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <iterator>
#include <map>
#include <memory>
#include <mutex>
#include <numbers>
#include <set>
#include <sstream>
#include <stdexcept>
#include <thread>

namespace fs = std::filesystem;

namespace {

constexpr int LARGEST_PAGE = 4096;       // what every phone of the last years can draw from
constexpr int RIM = 1;                   // each part repeats its edge once, so that neighbours never shine through
constexpr int PACKING = 18;              // how hard exact pages are compressed: a tenth smaller than with half of the effort
constexpr int ALPHA_PACKING = 12;        // ... and the alpha of the others
constexpr float QUALITY = 93;            // their colours, of 100: no difference is seen at 1:1
constexpr int STRIP = 1024;              // rows packed by themselves, so that several threads read a page
constexpr const char* RECIPE = "1";      // raise it when drawings are rendered in another way
constexpr const char* PAGE_RECIPE = "4"; // raise it when pages are packed in another way

struct Pixels { // RGBA, multiplied by alpha
    int width = 0, height = 0;
    std::vector<std::uint32_t> colours;
    std::uint32_t at(int x, int y) const { return colours[std::size_t(y) * width + x]; }
};

struct Drawing {
    fs::path file;
    std::string source;    // "pieces/entity_11"
    std::string page = {}; // the next ones are as pictures.txt says
    int place = 0;         // in that file, and so on its sheets
    float scale = 1;
    Vec2 icon = {}; // the most that its icon takes; none: it has no need of one
    bool hasHalvesApart = false, hasOutline = false, isExact = false;
    fs::path kept = {}; // what was rendered, without its clear rim
    int width = 0, height = 0;
    PictureIndex::Entry entry = {};
};

void replaceFile(const fs::path& path, const std::string& bytes) { // whoever looks sees all of it or the old one
    const fs::path fresh = path.string() + "." + std::to_string(std::hash<std::thread::id>()(std::this_thread::get_id()));
    writeFile(fresh, bytes);
    fs::rename(fresh, path);
}

template <class T> std::string packed(const std::vector<T>& values, int effort) {
    const std::size_t size = values.size() * sizeof(T);
    std::string bytes(ZSTD_compressBound(size), '\0');
    bytes.resize(ZSTD_compress(bytes.data(), bytes.size(), values.data(), size, effort));
    return bytes;
}

void forEach(std::size_t count, const std::function<void(std::size_t)>& work) { // on all cores; the first fault is thrown
    std::atomic<std::size_t> next = 0;
    std::exception_ptr fault;
    std::mutex guard;
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back([&] {
            for (std::size_t mine; (mine = next++) < count;) try {
                    work(mine);
                } catch (...) {
                    const std::lock_guard lock(guard);
                    if (!fault) fault = std::current_exception();
                    next = count;
                }
        });
    threads.clear();
    if (fault) std::rethrow_exception(fault);
}

// art/pictures.txt

class PictureList {
public:
    PictureList(const fs::path& art, std::vector<Drawing>& drawings) : path(art / "pictures.txt"), drawings(drawings) {
        std::istringstream lines(readFile(path));
        for (std::string line; ++lineNumber, std::getline(lines, line);) {
            const auto columns = split(line.substr(0, line.find('#')));
            if (columns.empty()) continue;
            if (columns[0].starts_with("page "))
                page = columns[0].substr(5), common = {columns.begin() + 1, columns.end()};
            else
                place(columns);
        }
        for (const Drawing& drawing : drawings)
            if (drawing.page.empty()) throw std::runtime_error(path.string() + " doesn't name " + drawing.source);
    }
private:
    // Columns stand two or more blanks apart.
    static std::vector<std::string> split(const std::string& line) {
        std::vector<std::string> columns;
        for (std::size_t begin = line.find_first_not_of(' '); begin != std::string::npos;) {
            const std::size_t end = line.find("  ", begin);
            columns.push_back(line.substr(begin, end == std::string::npos ? end : end - begin));
            if (columns.back().ends_with(' ')) columns.back().pop_back();
            begin = end == std::string::npos ? end : line.find_first_not_of(' ', end);
        }
        return columns;
    }

    void place(const std::vector<std::string>& columns) {
        bool isFound = false;
        for (Drawing& drawing : drawings) {
            const auto middle = match(columns[0], drawing.source);
            if (!middle) continue;
            isFound = true;
            if (drawing.page.empty()) {
                drawing.page = page == "alone" ? drawing.source : page;
                drawing.place = placed++;
                for (const std::string& setting : common) set(drawing, setting, *middle);
            }
            for (std::size_t i = 1; i < columns.size(); ++i) set(drawing, columns[i], *middle);
        }
        if (!isFound) fail("there is no drawing " + columns[0]);
    }

    // What the star of the pattern stands for; none if the source doesn't fit. A star stays within its folder.
    static std::optional<std::string> match(const std::string& pattern, const std::string& source) {
        const std::size_t star = pattern.find('*');
        if (star == std::string::npos) return source == pattern ? std::optional<std::string>("") : std::nullopt;
        if (source.size() < pattern.size() || !source.starts_with(pattern.substr(0, star)) ||
            !source.ends_with(pattern.substr(star + 1)))
            return std::nullopt;
        const std::string middle = source.substr(star, source.size() - pattern.size() + 1);
        return middle.find('/') == std::string::npos ? std::optional(middle) : std::nullopt;
    }

    static bool isPath(const std::string& column) {
        return std::isupper(static_cast<unsigned char>(column[0])) && column.find('/') != std::string::npos;
    }

    void set(Drawing& drawing, const std::string& column, const std::string& middle) {
        PictureIndex::Entry& entry = drawing.entry;
        std::istringstream words(column);
        std::string word;
        words >> word;
        const std::vector<float> numbers{std::istream_iterator<float>(words), {}};
        if (word == "unit" && numbers.size() == 1)
            entry.unit = numbers[0];
        else if (word == "pivot" && numbers.size() == 2)
            entry.pivot = {numbers[0], numbers[1]};
        else if (word == "slices" && numbers.size() == 1)
            entry.left = entry.right = entry.top = entry.bottom = numbers[0];
        else if (word == "slices" && numbers.size() == 2)
            entry.left = entry.right = numbers[0], entry.top = entry.bottom = numbers[1];
        else if (word == "scale" && numbers.size() == 1 && numbers[0] > 0)
            drawing.scale = numbers[0];
        else if (word == "icon" && numbers.size() == 2 && std::min(numbers[0], numbers[1]) > 0)
            drawing.icon = {numbers[0], numbers[1]};
        else if (column == "outline")
            drawing.hasOutline = true;
        else if (column == "exact")
            drawing.isExact = true;
        else if (column == "halves apart" || column == "halves together")
            drawing.hasHalvesApart = column == "halves apart";
        else if (!isPath(column))
            fail("\"" + column + "\" is neither a path such as View/Textures/... nor one of the settings above");
        else {
            std::string name = column;
            if (const std::size_t star = name.find('*'); star != std::string::npos) name.replace(star, 1, middle);
            if (!names.insert(name).second) fail("two pictures are called " + name);
            entry.names.push_back(std::move(name));
        }
    }

    [[noreturn]] void fail(const std::string& what) const {
        throw std::runtime_error(path.string() + ", line " + std::to_string(lineNumber) + ": " + what);
    }

    fs::path path;
    std::vector<Drawing>& drawings;
    std::set<std::string> names;
    std::string page = "board";
    std::vector<std::string> common;
    int lineNumber = 0, placed = 0;
};

// Drawing

Pixels render(const Drawing& drawing, const std::string& svg) {
    GError* error = nullptr;
    double width = 0, height = 0;
    const Held<RsvgHandle> handle = openSvg(drawing.file, withCloseFilters(drawing.file, svg));
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle.get(), &width, &height))
        throw std::runtime_error(drawing.file.string() + " gives no width and height in pixels");

    // Even sides, so that the half size shows exactly the same; the drawing fills them.
    const auto even = [&](double side) { return std::max(2, static_cast<int>(std::lround(side * drawing.scale / 2)) * 2); };
    Pixels picture{even(width), even(height), {}};
    picture.colours.resize(std::size_t(picture.width) * picture.height);
    cairo_surface_t* const surface =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(picture.colours.data()), CAIRO_FORMAT_ARGB32,
                                            picture.width, picture.height, picture.width * 4);
    cairo_t* const cairo = cairo_create(surface);
    cairo_scale(cairo, picture.width / width, picture.height / height);
    const RsvgRectangle whole{0, 0, width, height};
    const bool isDrawn = rsvg_handle_render_document(handle.get(), cairo, &whole, &error);
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    if (!isDrawn) throw std::runtime_error(drawing.file.string() + ": " + error->message);

    // Cairo's words hold alpha, red, green, blue from the highest byte on; pages hold bytes in the order red, green, blue, alpha.
    for (std::uint32_t& c : picture.colours) c = (c & 0xFF00FF00) | (c & 0xFF) << 16 | (c >> 16 & 0xFF);
    return picture;
}

struct Box {
    int left, top, right, bottom;
};
Box visiblePart(const Pixels& picture) {
    Box box{picture.width, picture.height, 0, 0};
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if (picture.at(x, y) >> 24)
                box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x + 1), std::max(box.bottom, y + 1)};
    if (box.right == 0) return {0, 0, 2, 2};
    // One clear pixel stays where there is one, for soft edges; then out to even ones.
    return {std::max(box.left - 1, 0) & ~1, std::max(box.top - 1, 0) & ~1, std::min((box.right + 2) & ~1, picture.width),
            std::min((box.bottom + 2) & ~1, picture.height)};
}
Pixels cut(const Pixels& from, const Box& box) {
    Pixels part{box.right - box.left, box.bottom - box.top, {}};
    for (int y = box.top; y < box.bottom; ++y) {
        const auto row = from.colours.begin() + std::ptrdiff_t(y) * from.width;
        part.colours.insert(part.colours.end(), row + box.left, row + box.right);
    }
    return part;
}
Pixels halved(const Pixels& from) {
    Pixels half{from.width / 2, from.height / 2, {}};
    half.colours.reserve(std::size_t(half.width) * half.height);
    for (int y = 0; y < half.height; ++y)
        for (int x = 0; x < half.width; ++x) {
            std::uint32_t mean = 0;
            for (const int shift : {0, 8, 16, 24}) {
                std::uint32_t sum = 2;
                for (const auto& [dx, dy] : {std::pair(0, 0), {1, 0}, {0, 1}, {1, 1}})
                    sum += from.at(2 * x + dx, 2 * y + dy) >> shift & 0xFF;
                mean |= sum / 4 << shift;
            }
            half.colours.push_back(mean);
        }
    return half;
}

// Where its shape ends as seen from its middle: round about, as few points as give it truly. Shares of the whole picture, y up.
std::vector<float> outlineOf(const Drawing& drawing, const Pixels& part) {
    constexpr int DIRECTIONS = 720;
    constexpr float STEP = .25f, TRUE_ENOUGH = .35f; // pixels
    const Vec2 size = drawing.entry.size, trim = drawing.entry.trim, middle = size * .5f;
    const auto isCovered = [&](Vec2 p) {
        const int x = static_cast<int>(std::floor(p.x - trim.x)), y = static_cast<int>(std::floor(p.y - trim.y));
        return x >= 0 && y >= 0 && x < part.width && y < part.height && part.at(x, y) >> 24 >= 128;
    };
    std::vector<Vec2> round;
    for (int i = 0; i <= DIRECTIONS; ++i) {
        const float angle = static_cast<float>(i) / DIRECTIONS * 2 * std::numbers::pi_v<float>;
        const Vec2 way{std::cos(angle), -std::sin(angle)};
        float far = std::hypot(size.x, size.y) / 2;
        while (far > STEP && !isCovered(middle + way * far)) far -= STEP;
        round.push_back(middle + way * far);
    }
    std::vector<float> outline;
    const std::function<void(std::size_t, std::size_t)> add = [&](std::size_t from, std::size_t to) { // all but the last one
        const Vec2 way = round[to] - round[from];
        const float length = std::max(std::hypot(way.x, way.y), 1e-6f);
        std::size_t farthest = from;
        float most = TRUE_ENOUGH;
        for (std::size_t i = from + 1; i < to; ++i) {
            const Vec2 there = round[i] - round[from];
            const float off = std::abs(there.x * way.y - there.y * way.x) / length;
            if (off > most) most = off, farthest = i;
        }
        if (farthest != from) return add(from, farthest), add(farthest, to);
        outline.insert(outline.end(), {round[from].x / size.x, 1 - round[from].y / size.y});
    };
    for (std::size_t i = 0; i < 4; ++i) add(i * DIRECTIONS / 4, (i + 1) * DIRECTIONS / 4);
    return outline;
}

// With the drawings in it: <image href="candle.svg"/> shows another one of the same folder.
std::string withInnerDrawings(const Drawing& drawing, const std::string& svg) {
    constexpr std::string_view LINK = "href=\"";
    std::string all = svg;
    for (std::size_t at = 0; (at = svg.find(LINK, at)) != std::string::npos;) {
        at += LINK.size();
        const std::string name = svg.substr(at, svg.find('"', at) - at);
        if (name.ends_with(".svg")) all += readFile(drawing.file.parent_path() / name);
    }
    return all;
}

std::string digestOf(const void* bytes, std::size_t count) {
    unsigned char digest[16];
    EVP_Digest(bytes, count, digest, nullptr, EVP_md5(), nullptr);
    std::ostringstream name;
    for (const unsigned byte : digest) name << std::hex << (byte >> 4) << (byte & 15);
    return name.str();
}
std::string digestOf(const Drawing& drawing, const std::string& svg) { // of all that its picture depends on
    std::string text = RECIPE + withInnerDrawings(drawing, svg);
    if (drawing.scale != 1) text += "scale " + std::to_string(drawing.scale);
    return digestOf(text.data(), text.size());
}

// It lies in the cache under its digest: whole size, place and size of the part, its pixels.
using Header = std::array<std::int32_t, 6>;

Pixels keptPixels(const Drawing& drawing) {
    const std::string bytes = readFile(drawing.kept);
    Pixels part{drawing.width, drawing.height, std::vector<std::uint32_t>(std::size_t(drawing.width) * drawing.height)};
    const std::size_t size = part.colours.size() * 4;
    if (ZSTD_decompress(part.colours.data(), size, &bytes[sizeof(Header)], bytes.size() - sizeof(Header)) != size)
        throw std::runtime_error(drawing.kept.string() + " is damaged: remove it");
    return part;
}

void draw(Drawing& drawing, const fs::path& cache) {
    const std::string svg = readFile(drawing.file);
    drawing.kept = cache / digestOf(drawing, svg);
    if (!fs::exists(drawing.kept)) {
        const Pixels whole = render(drawing, svg);
        const Box box = visiblePart(whole);
        const Pixels part = cut(whole, box);
        const Header header{whole.width, whole.height, box.left, box.top, part.width, part.height};
        replaceFile(drawing.kept, std::string(reinterpret_cast<const char*>(&header), sizeof header) + packed(part.colours, 1));
    }
    Header header{};
    std::ifstream(drawing.kept, std::ios::binary).read(reinterpret_cast<char*>(&header), sizeof header);
    PictureIndex::Entry& entry = drawing.entry;
    entry.size = {static_cast<float>(header[0]), static_cast<float>(header[1])};
    entry.trim = {static_cast<float>(header[2]), static_cast<float>(header[3])};
    drawing.width = header[4], drawing.height = header[5];
    if (drawing.hasOutline) entry.outline = outlineOf(drawing, keptPixels(drawing));
    for (float* length : {&entry.unit, &entry.left, &entry.right, &entry.top, &entry.bottom})
        *length *= drawing.scale; // it stays as large in the world as it was drawn
}

// What is also seen far smaller than it was baked, as its thin lines would then come out ragged.
std::vector<Drawing> iconsOf(const std::vector<Drawing>& drawings) {
    constexpr const char* ICON = "_icon";
    constexpr float ENOUGH = .5f; // of its size: the graphics card still looks at all of its pixels
    std::set<std::string> sources;
    for (const Drawing& drawing : drawings) sources.insert(drawing.source);
    std::vector<Drawing> icons;
    for (const Drawing& drawing : drawings) {
        if (drawing.source.ends_with(ICON) || sources.contains(drawing.source + ICON)) continue; // it has been drawn
        const float share = std::min(drawing.icon.x / drawing.entry.size.x, drawing.icon.y / drawing.entry.size.y);
        if (share <= 0 || share >= ENOUGH) continue;
        Drawing& icon = icons.emplace_back(drawing);
        icon.scale *= share;
        icon.entry.unit /= drawing.scale; // as it was listed
        for (std::string& name : icon.entry.names) name += ICON;
    }
    return icons;
}

// Pages

struct Part { // a drawing in one of its sizes
    const Drawing* drawing;
    bool isHalf;
    PictureIndex::Part* place;
    int width() const { return drawing->width / (isHalf ? 2 : 1); }
    int height() const { return drawing->height / (isHalf ? 2 : 1); }
};
struct Page {
    int width, height;
    std::vector<Part> parts;
};

using Places = std::vector<stbrp_rect>; // each with its part's number

// Page after page, all of one width; none when a part is too large.
std::vector<Places> arrange(const std::vector<Part>& parts, int width) {
    Places left;
    for (const Part& part : parts)
        left.push_back({static_cast<int>(left.size()), part.width() + 2 * RIM, part.height() + 2 * RIM, 0, 0, 0});
    std::vector<Places> pages;
    std::vector<stbrp_node> nodes(width);
    while (!left.empty()) {
        stbrp_context context;
        stbrp_init_target(&context, width, LARGEST_PAGE, nodes.data(), width);
        stbrp_pack_rects(&context, left.data(), static_cast<int>(left.size()));
        const auto rest = std::ranges::partition(left, [](const stbrp_rect& place) { return place.was_packed != 0; });
        if (rest.begin() == left.begin()) return {};
        pages.emplace_back(left.begin(), rest.begin());
        left.erase(left.begin(), rest.begin());
    }
    return pages;
}
int heightOf(const Places& page) {
    int height = 0;
    for (const stbrp_rect& place : page) height = std::max(height, place.y + place.h);
    return height;
}

// As few pages as hold them all, and of those the smallest.
std::vector<Page> pagesOf(const std::vector<Part>& parts, int firstNumber) {
    std::vector<Places> best;
    int bestWidth = 0, bestHeight = 0;
    for (int width = LARGEST_PAGE; width > 0; width -= 2) {
        std::vector<Places> pages = arrange(parts, width);
        if (pages.empty()) break; // narrower ones are no use either
        int height = 0;
        for (const Places& page : pages) height += heightOf(page);
        if (!best.empty() && std::pair(pages.size(), width * height) >= std::pair(best.size(), bestWidth * bestHeight)) continue;
        best = std::move(pages), bestWidth = width, bestHeight = height;
    }
    if (best.empty()) throw std::runtime_error("a drawing is larger than a page of " + std::to_string(LARGEST_PAGE) + " pixels");

    std::vector<Page> pages;
    for (const Places& places : best) {
        Page& page = pages.emplace_back(Page{bestWidth, heightOf(places), {}});
        for (const stbrp_rect& place : places) {
            const Part& part = page.parts.emplace_back(parts[place.id]);
            const auto size = [](int pixels) { return static_cast<float>(pixels); };
            *part.place = {firstNumber + static_cast<int>(pages.size()) - 1, size(place.x + RIM), size(place.y + RIM),
                           size(part.width()), size(part.height())};
        }
    }
    return pages;
}

void copy(const Pixels& part, Pixels& page, int left, int top) {
    for (int y = -RIM; y < part.height + RIM; ++y)
        for (int x = -RIM; x < part.width + RIM; ++x)
            page.colours[std::size_t(top + y) * page.width + left + x] =
                part.at(std::clamp(x, 0, part.width - 1), std::clamp(y, 0, part.height - 1));
}

Pixels pixelsOf(const Page& page) {
    Pixels pixels{page.width, page.height, std::vector<std::uint32_t>(std::size_t(page.width) * page.height)};
    for (const Part& part : page.parts) {
        const Pixels full = keptPixels(*part.drawing);
        copy(part.isHalf ? halved(full) : full, pixels, static_cast<int>(part.place->x), static_cast<int>(part.place->y));
    }
    return pixels;
}

std::string packedStrip(const Pixels& page, int top) { // its colours; they lose a little, but thin lines stay sharp
    WebPConfig how;
    WebPConfigInit(&how);
    how.quality = QUALITY;
    how.method = 5;       // a twentieth smaller than 4; 6 takes five times as long
    how.sns_strength = 0; // it would spend more bytes where nobody looks
    WebPPicture strip;
    WebPPictureInit(&strip);
    strip.use_argb = 1, strip.width = page.width, strip.height = std::min(STRIP, page.height - top);
    WebPMemoryWriter written;
    WebPMemoryWriterInit(&written);
    strip.writer = WebPMemoryWrite, strip.custom_ptr = &written;
    const auto* const first = reinterpret_cast<const std::uint8_t*>(&page.colours[std::size_t(top) * page.width]);
    bool isPacked = WebPPictureImportRGBA(&strip, first, page.width * 4) && WebPPictureSharpARGBToYUVA(&strip);
    strip.a = nullptr; // it is packed apart
    isPacked = isPacked && WebPEncode(&how, &strip);
    const std::string bytes(reinterpret_cast<const char*>(written.mem), written.size);
    WebPPictureFree(&strip);
    WebPMemoryWriterClear(&written);
    if (!isPacked) throw std::runtime_error("a page can't be packed");
    return bytes;
}

std::string packed(const Page& page, bool isExact) {
    const Pixels pixels = pixelsOf(page);
    if (isExact) return packed(pixels.colours, PACKING);
    std::string bytes;
    for (int top = 0; top < page.height; top += STRIP) bytes += packedStrip(pixels, top);
    std::vector<std::uint8_t> alpha; // each row as how it differs from the one above it: most of them hardly do
    const std::size_t width = page.width;
    for (std::size_t i = 0; i < pixels.colours.size(); ++i)
        alpha.push_back((pixels.colours[i] >> 24) - (i < width ? 0 : pixels.colours[i - width] >> 24));
    return bytes + packed(alpha, ALPHA_PACKING);
}

// What was packed last is kept, behind the digest of what lies where, until the page changes.
std::string packedPage(const Page& page, bool isExact, const fs::path& kept) {
    std::ostringstream contents;
    contents << PAGE_RECIPE << (isExact ? " exact " : " small ") << page.width;
    for (const Part& part : page.parts)
        contents << '\n' << part.drawing->kept.filename() << part.isHalf << ' ' << part.place->x << ' ' << part.place->y;
    const std::string text = contents.str(), digest = digestOf(text.data(), text.size()) + '\n';
    if (fs::exists(kept))
        if (const std::string last = readFile(kept); last.starts_with(digest)) return last.substr(digest.size());
    const std::string bytes = packed(page, isExact);
    fs::create_directories(kept.parent_path());
    replaceFile(kept, digest + bytes);
    return bytes;
}

void bake(const fs::path& art, const fs::path& cache, const fs::path& resources) {
    std::vector<Drawing> drawings;
    for (const auto& entry : fs::recursive_directory_iterator(art))
        if (entry.path().extension() == ".svg")
            drawings.push_back({.file = entry.path(), .source = fs::relative(entry.path(), art).replace_extension()});
    std::ranges::sort(drawings, {}, &Drawing::source);
    const PictureList list(art, drawings);
    std::ranges::sort(drawings, {}, &Drawing::place);

    fs::create_directories(cache);
    forEach(drawings.size(), [&](std::size_t i) { draw(drawings[i], cache); });
    std::vector<Drawing> icons = iconsOf(drawings);
    forEach(icons.size(), [&](std::size_t i) { draw(icons[i], cache); });
    std::ranges::move(icons, std::back_inserter(drawings));

    // Pictures seen together share pages, mostly full and half sizes too.
    std::map<std::tuple<std::string, bool, bool>, std::vector<Part>> groups; // name, whether it has full and half sizes
    std::set<std::string> exact;
    for (Drawing& drawing : drawings) {
        if (drawing.isExact) exact.insert(drawing.page);
        groups[{drawing.page, true, !drawing.hasHalvesApart}].push_back({&drawing, false, &drawing.entry.full});
        groups[{drawing.page, !drawing.hasHalvesApart, true}].push_back({&drawing, true, &drawing.entry.half});
    }
    std::vector<Page> pages;
    std::vector<fs::path> kept;
    PictureIndex index;
    for (const auto& [group, parts] : groups) {
        const auto& [name, hasFull, hasHalf] = group;
        int number = 0;
        for (Page& page : pagesOf(parts, static_cast<int>(pages.size()))) {
            index.pages.push_back({page.width, page.height, name, hasFull, hasHalf});
            kept.push_back(cache / "pages" / name / ((hasFull ? hasHalf ? "all" : "full" : "half") + std::to_string(number++)));
            pages.push_back(std::move(page));
        }
    }

    fs::create_directories(resources / "Pages");
    forEach(pages.size(), [&](std::size_t i) {
        replaceFile(resources / "Pages" / (std::to_string(i) + ".page"),
                    packedPage(pages[i], exact.contains(index.pages[i].name), kept[i]));
    });
    for (std::size_t old = pages.size(); fs::remove(resources / "Pages" / (std::to_string(old) + ".page"));) ++old;
    for (Drawing& drawing : drawings) index.pictures.push_back(std::move(drawing.entry));
    replaceFile(resources / "Pages" / "pictures.json", writeJson(index));
    std::cout << drawings.size() << " drawings on " << pages.size() << " pages\n";
}

}

int main(int count, char** arguments) {
    if (count != 4) {
        std::cerr << "usage: bake ART_DIR CACHE_DIR RESOURCE_DIR\n";
        return 2;
    }
    try {
        bake(arguments[1], arguments[2], arguments[3]);
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
