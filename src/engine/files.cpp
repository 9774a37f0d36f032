#include "desktop.h"
#include "json.h"
#include "scripted.h"
#include "text.h"

#include <algorithm>
#include <condition_variable>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

constexpr std::string_view UNFINISHED = ".unfinished"; // left behind when the program is killed while it writes

bool writeAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        bytes.remove_prefix(written);
    }
    return true;
}

bool writeFile(const std::string& path, std::string_view bytes) {
    const fs::path folder = fs::path(path).parent_path();
    std::error_code error;
    if (!folder.empty()) fs::create_directories(folder, error);

    // Whoever looks at the path, or kills the program, meets the old file or the new one.
    const std::string fresh = path + std::string(UNFINISHED);
    const int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    const bool isWritten = writeAll(file, bytes) && fsync(file) == 0;
    const bool isWhole = close(file) == 0 && isWritten;
    if (!isWhole || rename(fresh.c_str(), path.c_str()) != 0) {
        unlink(fresh.c_str());
        return false;
    }
    if (const int above = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); above >= 0) {
        fsync(above);
        close(above);
    }
    return true;
}

// Writes in a thread of its own, since a disk can take longer than a frame.
class BackgroundWriter {
public:
    ~BackgroundWriter() {
        finish();
        if (!thread.joinable()) return;
        std::unique_lock lock(mutex);
        isEnding = true;
        lock.unlock();
        changed.notify_all();
        thread.join();
    }

    void add(const std::string& path, std::string bytes) {
        const std::lock_guard lock(mutex);
        waiting[path] = std::move(bytes);
        if (!thread.joinable()) thread = std::thread([this] { run(); });
        changed.notify_all();
    }

    void finish() {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return waiting.empty() && !isWriting; });
    }

private:
    void run() {
        std::unique_lock lock(mutex);
        for (;;) {
            changed.wait(lock, [this] { return isEnding || !waiting.empty(); });
            if (waiting.empty()) return;
            const auto next = waiting.extract(waiting.begin());
            isWriting = true;
            lock.unlock();
            writeFile(next.key(), next.mapped());
            lock.lock();
            isWriting = false;
            changed.notify_all();
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::map<std::string, std::string> waiting; // by path
    bool isWriting = false, isEnding = false;
    std::thread thread;
};

class DesktopFiles : public Files {
public:
    DesktopFiles(std::string data, std::string cache) { dataFolder = std::move(data), cacheFolder = std::move(cache); }

    std::optional<std::string> read(const std::string& path) override {
        background.finish();
        std::error_code error;
        if (!fs::is_regular_file(path, error)) return std::nullopt;
        std::ifstream file(path, std::ios::binary);
        std::string bytes(std::istreambuf_iterator<char>(file), {});
        if (file.bad() || !file.is_open()) return std::nullopt;
        return bytes;
    }

    bool write(const std::string& path, std::string_view bytes) override {
        background.finish();
        return writeFile(path, bytes);
    }
    void writeSoon(const std::string& path, std::string bytes) override { background.add(path, std::move(bytes)); }

    std::vector<std::string> list(const std::string& folder) override {
        background.finish();
        std::vector<std::string> names;
        std::error_code error;
        for (const auto& entry : fs::directory_iterator(folder, error))
            if (entry.is_regular_file(error) && entry.path().extension() != UNFINISHED) names.push_back(entry.path().filename());
        std::ranges::sort(names);
        return names;
    }

    void remove(const std::string& path) override {
        background.finish();
        std::error_code error;
        fs::remove_all(path, error);
    }

    bool has(const std::string& path) override {
        background.finish();
        std::error_code error;
        return fs::is_regular_file(path, error);
    }

    bool move(const std::string& from, const std::string& to) override {
        background.finish();
        return rename(from.c_str(), to.c_str()) == 0;
    }

private:
    BackgroundWriter background;
};

class StoredPreferences : public MemoryPreferences {
public:
    StoredPreferences(Files& files, Log& log) : files(files), log(log), path(files.dataFolder + "/preferences.json") {
        const auto text = files.read(path);
        if (const auto fault = text ? readJson(*text, *this) : std::nullopt)
            log.error(concat("The settings in ", path, " are damaged, line ", fault->line, ": ", fault->text));
        saved = writeJson(*this);
    }
    void save() override {
        std::string now = writeJson(*this);
        if (now == saved) return;
        if (files.write(path, now))
            saved = std::move(now);
        else
            log.error(concat("The settings can't be written to ", path, '.'));
    }
    template <class J> void json(J& j) { j("numbers", numbers), j("texts", texts); }
private:
    Files& files;
    Log& log;
    const std::string path;
    std::string saved; // what the file says
};

}

std::unique_ptr<Files> desktopFiles(std::string dataFolder, std::string cacheFolder) {
    return std::make_unique<DesktopFiles>(std::move(dataFolder), std::move(cacheFolder));
}
std::unique_ptr<Preferences> preferencesIn(Files& files, Log& log) { return std::make_unique<StoredPreferences>(files, log); }
