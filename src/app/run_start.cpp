/*
 * Saves the device's values and the player's files in a RunStart, and gives them back for a
 * replay. keep() fills the fields; restore() writes the device part back, and files() rebuilds the
 * file part in memory, so a replay needn't touch the disk.
 */
#include "app/run_start.h"

#include "engine/binary.h"
#include "engine/scripted.h"

#include <filesystem>

namespace fs = std::filesystem;

namespace {

// Keys are paths relative to the folder. A missing folder gives an empty map, and a file that
// can't be read is left out.
std::map<std::string, std::string> filesBelow(Files& files, const std::string& folder, const std::string& except = {}) {
    std::map<std::string, std::string> found;
    std::error_code error;
    for (const auto& entry : fs::recursive_directory_iterator(folder, error)) {
        const std::string path = entry.path();
        // The slash keeps a neighbour such as "cache2" from being skipped along with "cache".
        if (!entry.is_regular_file(error) || (!except.empty() && path.starts_with(except + "/"))) continue;
        if (const auto bytes = files.read(path)) found[fs::relative(path, folder)] = escapeUrl(*bytes);
    }
    return found;
}

}

void RunStart::keep(const Services& services) {
    const Device& from = services.device;
    screen = from.screen, safeFrom = from.safeFrom, safeSize = from.safeSize;
    device = from.id, language = from.language, locale = from.locale;
    // So level has to be set before keep() is called.
    if (level) return; // it uses no files of the player
    Files& files = services.files;
    data = filesBelow(files, files.dataFolder, files.cacheFolder); // which may lie in it
    cache = filesBelow(files, files.cacheFolder);
}

std::unique_ptr<Files> RunStart::files() const {
    auto files = std::make_unique<MemoryFiles>();
    // The stored paths are joined to the folders of MemoryFiles, so the recording machine's own
    // folders don't matter.
    for (const auto& [path, bytes] : data) files->contents[files->dataFolder + "/" + path] = unescapeUrl(bytes);
    for (const auto& [path, bytes] : cache) files->contents[files->cacheFolder + "/" + path] = unescapeUrl(bytes);
    return files;
}

void RunStart::restore(Device& to) const {
    to.screen = screen, to.safeFrom = safeFrom, to.safeSize = safeSize;
    to.id = device, to.language = language, to.locale = locale;
}
