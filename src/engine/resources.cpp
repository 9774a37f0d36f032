/*
 * Finds texts, pictures, sounds and packed pages in a list of folders and unpacks pages into RGBA
 * pixels. A folder added later is searched before the earlier ones, and the game's own comes last.
 * The picture index is read at the first question about pictures or pages and then kept, so
 * folders that bring another index must be added before that. Sounds are kept once found, while
 * texts and pages are read anew at each call.
 */
#include "resources.h"

#include "json.h"
#include "picture_index.h"
#include "services.h"
#include "sound.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <vorbis/vorbisfile.h>
#include <webp/decode.h>
#include <zstd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <deque>
#include <filesystem>
#include <fstream>
#include <functional>
#include <future>
#include <set>
#include <span>
#include <unordered_map>

namespace fs = std::filesystem;

namespace {

constexpr const char* TEXT_ENDINGS[] = {".json", ".txt", ".bytes"};

std::string ownFolder() {
    // Taken as the resource folder itself, with nothing appended.
    if (const char* given = std::getenv("LANTERN_LANE_RESOURCES")) return given;
    char* const beside = SDL_GetBasePath();
    // SDL gives null where it can't tell the program's place; the working folder serves then.
    std::string folder = beside ? beside : "./";
    SDL_free(beside);
    return folder + "resources";
}

std::vector<std::string>& folders() { // the last one first
    static std::vector<std::string> all{ownFolder()};
    return all;
}

std::optional<std::string> read(const std::string& path) {
    // Opened at its end, so that the position is the size.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    const std::streamoff size = file ? static_cast<std::streamoff>(file.tellg()) : -1;
    // Some systems open a folder like a file and report a senseless size, so this must come before
    // the memory is taken.
    if (size < 0 || fs::is_directory(path)) return std::nullopt;
    std::string bytes(size, '\0');
    file.seekg(0).read(bytes.data(), size);
    return file ? std::optional(std::move(bytes)) : std::nullopt;
}

using Bytes = std::span<const std::uint8_t>;

bool unzip(Bytes packed, std::vector<std::uint8_t>& into) {
    // On failure zstd returns an error code in place of a size, so the one comparison refuses
    // damaged data and data that is too short. `into` must have its full size beforehand.
    return ZSTD_decompress(into.data(), into.size(), packed.data(), packed.size()) == into.size();
}

bool unpackStrip(Bytes packed, std::uint8_t* first, int width, int height, const std::uint8_t* alpha) {
    const std::size_t row = std::size_t{4} * width, all = row * height;
    if (!WebPDecodeRGBAInto(packed.data(), packed.size(), first, all, static_cast<int>(row))) return false;
    for (std::uint8_t* pixel = first; pixel < first + all; pixel += 4, ++alpha) {
        std::uint32_t colours = 0; // whole words, as the compiler then takes many at once
        std::memcpy(&colours, pixel, 4);
        // Colours are stored multiplied by alpha, so none may exceed it: 200 with an alpha of 128
        // becomes 128. The shifts expect the lowest byte first in memory, which puts alpha fourth.
        const std::uint32_t most = *alpha; // a colour above its alpha would shine
        colours = std::min(colours & 255, most) | std::min(colours >> 8 & 255, most) << 8 |
                  std::min(colours >> 16 & 255, most) << 16 | most << 24;
        std::memcpy(pixel, &colours, 4);
    }
    return true;
}

// Exact pages are packed with zstd. The others hold their colours as WebP, strip below strip, which are read side by side;
// then comes alpha for all of them with zstd, which reads it twenty times faster.
bool unpack(const std::string& file, PagePixels& page) {
    constexpr std::size_t HEADER = 8;
    struct Strip {
        Bytes packed;
        int top, height;
    };
    std::vector<Strip> strips;
    int top = 0;
    Bytes rest{reinterpret_cast<const std::uint8_t*>(file.data()), file.size()};
    // A WebP file starts with "RIFF" and four bytes for the length of what follows these eight,
    // which is how the end of each strip is found.
    while (rest.size() > HEADER && std::ranges::equal(rest.first(4), std::string_view("RIFF"))) {
        std::uint32_t size = 0;
        std::memcpy(&size, &rest[4], sizeof size);
        int width = 0, height = 0;
        // The length comes from the file, so it is checked before a span is cut by it.
        if (size > rest.size() - HEADER || !WebPGetInfo(rest.data(), rest.size(), &width, &height)) return false;
        // Keeps every strip within the rows that are left, as the decoder writes straight into the
        // page.
        if (width != page.width || height > page.height - top) return false;
        strips.push_back({rest.first(HEADER + size), top, height});
        rest = rest.subspan(HEADER + size);
        top += height;
    }
    // With no strip in front, the whole file is zstd and holds all four channels.
    if (strips.empty()) return unzip(rest, page.bytes);
    std::vector<std::uint8_t> alpha(page.bytes.size() / 4);
    // Strips that end early would leave rows without colours.
    if (top != page.height || !unzip(rest, alpha)) return false;
    const std::size_t width = page.width;
    // Goes from the top down, as each row needs the finished one above it. Sums wrap at 256:
    // stored values 10, 3 and 254 in a column become 10, 13 and 11.
    for (std::size_t row = width; row < alpha.size(); row += width) // each is kept as how it differs from the one above it
        std::transform(&alpha[row], &alpha[row] + width, &alpha[row - width], &alpha[row], std::plus<std::uint8_t>());
    std::vector<std::future<bool>> read;
    for (const Strip& strip : strips) {
        const std::size_t first = std::size_t(strip.top) * page.width;
        // The strips write separate rows and only read `alpha`, so they need no lock.
        read.push_back(std::async(std::launch::async, unpackStrip, strip.packed, &page.bytes[4 * first], page.width, strip.height,
                                  &alpha[first]));
    }
    // Counts and doesn't stop at the first failure, so that every strip has been waited for.
    return std::ranges::count_if(read, [](auto& strip) { return !strip.get(); }) == 0;
}

std::string pageFile(int page) { return "Pages/" + std::to_string(page) + ".page"; }

struct Pictures {
    std::vector<PictureIndex::Page> pages;
    // Deques, because pictures point into `baked` and `byPath` points into `all`: growing at the
    // end leaves their elements in place, where a vector would move them.
    std::deque<BakedPicture> baked;
    std::deque<Picture> all;
    std::unordered_map<std::string, std::vector<const Picture*>> byPath;

    // If the index is missing or faulty, the error is logged and everything stays empty: pictures
    // are then not found and there are no pages.
    Pictures() {
        const auto text = resources::text("Pages/pictures");
        if (!text) {
            engine().log.error("The game has no pictures: " + folders().front() + "/Pages/pictures.json is missing.");
            return;
        }
        PictureIndex index;
        if (const auto fault = readJson(*text, index)) {
            engine().log.error("Pages/pictures.json, line " + std::to_string(fault->line) + ": " + fault->text);
            return;
        }
        // Comes before the entries, since `add` looks up their pages.
        pages = std::move(index.pages);
        for (const PictureIndex::Entry& entry : index.pictures) add(entry);
    }
    void add(const PictureIndex::Entry& entry) {
        BakedPicture& place = baked.emplace_back(
            BakedPicture{entry.full, entry.half, entry.trim, entry.left, entry.right, entry.top, entry.bottom, {}});
        place.areSizesApart = !pages.at(entry.full.page).hasHalf;
        // The outline is a flat list of x and y: 0, 0, 4, 0 makes two points. An odd number at the
        // end is left out.
        for (std::size_t i = 1; i < entry.outline.size(); i += 2)
            place.outline.push_back({entry.outline[i - 1], entry.outline[i]});
        for (const std::string& name : entry.names) {
            // "Icons/shop:coin" is the picture "coin" on the sheet "Icons/shop". "Icons/coin"
            // keeps its whole path and is called "coin". Without a colon or slash, npos + 1 is 0
            // and the whole name is taken. All names of an entry share one baked picture.
            const std::size_t colon = name.find(':');
            const std::string own = name.substr((colon == std::string::npos ? name.rfind('/') : colon) + 1);
            all.push_back({own, entry.size, entry.pivot, entry.unit, &place});
            byPath[name.substr(0, colon)].push_back(&all.back());
        }
    }
};

const Pictures& pictures() {
    static const Pictures loaded;
    return loaded;
}

float lengthOf(const std::string& soundFile) { // 0: it is damaged
    OggVorbis_File file;
    if (ov_fopen(soundFile.c_str(), &file) != 0) return 0;
    // -1 asks for the whole file; an error comes back negative and ends as 0 below.
    const double seconds = ov_time_total(&file, -1);
    ov_clear(&file);
    return static_cast<float>(std::max(0., seconds));
}

}

namespace resources {

// Asks for the game's own folder only: additions go to the front, so it stays at the back.
bool areThere() {
    std::error_code error;
    return fs::is_directory(folders().back(), error);
}

const std::string& folder() { return folders().back(); }

void addFolder(std::string folder) { folders().insert(folders().begin(), std::move(folder)); }

// The folder counts before the ending: a .txt in an added folder wins over a .json of the same
// path in the game's own.
std::optional<std::string> text(std::string_view path) {
    for (const std::string& folder : folders())
        for (const char* ending : TEXT_ENDINGS)
            if (auto found = read(folder + "/" + std::string(path) + ending)) return found;
    return std::nullopt;
}

// The set drops names that occur in several folders or with several endings, and sorts them, since
// the system lists files in no fixed order. A folder that isn't there adds nothing.
std::vector<std::string> list(std::string_view folder) {
    std::set<std::string> names;
    std::error_code error;
    for (const std::string& from : folders())
        for (const auto& entry : fs::directory_iterator(from + "/" + std::string(folder), error))
            if (std::ranges::count(TEXT_ENDINGS, entry.path().extension())) names.insert(entry.path().stem());
    return {names.begin(), names.end()};
}

// Paths are relative and without their ending, in the form that `text` takes.
std::vector<std::string> dataFiles() {
    std::set<std::string> paths;
    std::error_code error;
    for (const std::string& from : folders())
        for (const auto& entry : fs::recursive_directory_iterator(from, error))
            if (entry.path().extension() == ".json") paths.insert(entry.path().lexically_relative(from).replace_extension());
    return {paths.begin(), paths.end()};
}

const Picture* picture(std::string_view path) {
    const auto found = pictures().byPath.find(std::string(path));
    // For the path of a sheet this is its first picture.
    return found == pictures().byPath.end() ? nullptr : found->second.front();
}

std::vector<const Picture*> sheet(std::string_view path) {
    const auto found = pictures().byPath.find(std::string(path));
    return found == pictures().byPath.end() ? std::vector<const Picture*>() : found->second;
}

const Sound* sound(std::string_view path) {
    static std::unordered_map<std::string, std::unique_ptr<Sound>> known;
    // A sound that isn't found leaves an empty entry, so the next call searches again. The
    // pointers handed out stay good when the map grows, as it holds the sounds by unique_ptr.
    auto& sound = known[std::string(path)];
    for (std::size_t i = 0; !sound && i < folders().size(); ++i) {
        const std::string name = folders()[i] + "/" + std::string(path) + ".ogg";
        if (fs::exists(name)) sound = std::make_unique<Sound>(Sound{name, lengthOf(name)});
    }
    return sound.get();
}

}

namespace pages {

int count() { return static_cast<int>(pictures().pages.size()); }

// "Menu*" finds each page whose name begins with "Menu"; without the star the name must match
// exactly. Pages that lack the wanted size are passed over.
std::vector<int> named(std::string_view name, bool half) {
    const auto isMeant = [&](std::string_view page) {
        return name.ends_with('*') ? page.starts_with(name.substr(0, name.size() - 1)) : page == name;
    };
    std::vector<int> found;
    for (int page = 0; page < count(); ++page)
        if (const PictureIndex::Page& one = pictures().pages[page]; isMeant(one.name) && (half ? one.hasHalf : one.hasFull))
            found.push_back(page);
    return found;
}

std::size_t bytes(int page) {
    const PictureIndex::Page& size = pictures().pages.at(page);
    return std::size_t{4} * size.width * size.height;
}

PagePixels load(int page) {
    const PictureIndex::Page& size = pictures().pages.at(page);
    // `unpack` needs the full size beforehand: it checks the file against it and writes into it.
    PagePixels pixels{size.width, size.height, std::vector<std::uint8_t>(std::size_t{4} * size.width * size.height)};
    for (const std::string& folder : folders())
        if (const auto packed = read(folder + "/" + pageFile(page)))
            if (unpack(*packed, pixels)) return pixels;
    // A page that is damaged in one folder is looked for in the next; only when none can be
    // unpacked does the result have no pixels.
    return {};
}

}
