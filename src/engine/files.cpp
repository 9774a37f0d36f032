#include "desktop.h"
#include "json.h"
#include "scripted.h"
#include "text.h"

#include <algorithm>
#include <condition_variable>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <list>
#include <map>
#include <mutex>
#include <set>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

constexpr std::string_view UNFINISHED = ".unfinished"; // left behind when the program is killed while it writes

int writeAll(int file, std::string_view bytes) { // 0, or why not
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return written < 0 ? errno : EIO;
        bytes.remove_prefix(written);
    }
    return fsync(file) == 0 ? 0 : errno;
}

void createFolder(const fs::path& folder, std::error_code& error) { // whoever else can open it could hold its lock
    std::error_code ignored;
    if (fs::create_directories(folder, error)) fs::permissions(folder, fs::perms::owner_all, ignored); // some disks have none
}

int writeFile(const std::string& path, std::string_view bytes) { // 0, or why not
    const fs::path folder = fs::path(path).parent_path();
    std::error_code error;
    if (!folder.empty() && (createFolder(folder, error), error)) return error.value();

    // Whoever looks at the path, or kills the program, meets the old file or the new one. Two programs never write the same.
    const std::string fresh = path + "." + std::to_string(getpid()) + std::string(UNFINISHED);
    const int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return errno;
    int fault = writeAll(file, bytes);
    if (close(file) != 0 && !fault) fault = errno;
    if (!fault && rename(fresh.c_str(), path.c_str()) != 0) fault = errno;
    if (fault) {
        unlink(fresh.c_str());
        return fault;
    }
    if (const int above = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); above >= 0) {
        fsync(above);
        close(above);
    }
    return 0;
}

void removeUnfinished(const fs::path& folder) { // of programs that run no more
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folder, error)) {
        if (entry.path().extension() != UNFINISHED) continue;
        const std::string name = entry.path().stem();
        const int program = std::atoi(name.c_str() + name.rfind('.') + 1);
        if (program <= 0 || (kill(program, 0) != 0 && errno == ESRCH)) unlink(entry.path().c_str());
    }
}

// Changes files in a thread of its own, since a disk can take longer than a frame, and always in the order of asking: what a
// kill leaves is how things stood at one moment. While the disk is full all wait for the first that doesn't fit.
class BackgroundWriter {
public:
    struct Change {
        std::string path;
        std::optional<std::string> bytes; // none: the file goes
    };

    explicit BackgroundWriter(float retry) : retry(retry) {}
    ~BackgroundWriter() {
        if (!thread.joinable()) return;
        std::unique_lock lock(mutex);
        isEnding = true;
        lock.unlock();
        changed.notify_all();
        thread.join();
    }

    void add(Change change) {
        const std::lock_guard lock(mutex);
        // Only the last text of a file counts: in a row, and on a full disk, where hours of play would fill the memory. The first
        // change stays, as it may be under way.
        const auto isOutdated = [&](const Change& one) { return one.path == change.path; };
        if (waiting.size() > 1 && isOutdated(waiting.back())) waiting.pop_back();
        if (isFull)
            for (auto one = std::next(waiting.begin()); one != waiting.end();)
                one = isOutdated(*one) ? waiting.erase(one) : std::next(one);
        waiting.push_back(std::move(change));
        if (!thread.joinable()) thread = std::thread([this] { run(); });
        changed.notify_all();
    }

    std::optional<Change> find(const std::string& path) const { // the last one that isn't made yet
        const std::lock_guard lock(mutex);
        const auto found = std::find_if(waiting.rbegin(), waiting.rend(), [&](const Change& one) { return one.path == path; });
        return found == waiting.rend() ? std::nullopt : std::optional(*found);
    }

    std::map<std::string, bool> namesIn(const std::string& folder) const { // likewise: will it be there?
        const std::lock_guard lock(mutex);
        std::map<std::string, bool> names;
        for (const Change& one : waiting)
            if (const fs::path path = one.path; path.parent_path() == folder) names[path.filename()] = one.bytes.has_value();
        return names;
    }

    void finish() {
        std::unique_lock lock(mutex);
        const int before = vainTries;
        isAwaited = true;
        changed.notify_all();
        changed.wait(lock, [&] { return waiting.empty() || vainTries != before; });
        isAwaited = false;
    }

    std::vector<Files::Fault> takeFaults() {
        const std::lock_guard lock(mutex);
        return std::exchange(faults, {});
    }

private:
    void run() {
        std::set<fs::path> known;
        std::unique_lock lock(mutex);
        for (bool isWell = true;;) {
            changed.wait(lock, [this] { return isEnding || !waiting.empty(); });
            if (waiting.empty()) return;
            const Change& next = waiting.front();
            lock.unlock();
            if (const fs::path folder = fs::path(next.path).parent_path(); known.insert(folder).second) removeUnfinished(folder);
            const int fault = next.bytes ? writeFile(next.path, *next.bytes) : removeFile(next.path);
            lock.lock();
            if (fault && isWell) faults.push_back({next.path, std::system_category().message(fault)});
            isWell = !fault;
            isFull = fault == ENOSPC || fault == EDQUOT || fault == EROFS; // a disk with faults can turn read-only for a while
            if (!isFull) { // any other fault is this file's own, and its next text may go well
                waiting.pop_front();
                changed.notify_all();
                continue;
            }
            ++vainTries;
            changed.notify_all();
            if (isEnding) return;
            changed.wait_for(lock, retry, [this] { return isEnding || isAwaited; });
        }
    }

    static int removeFile(const std::string& path) { return unlink(path.c_str()) == 0 || errno == ENOENT ? 0 : errno; }

    const std::chrono::duration<float> retry;
    mutable std::mutex mutex;
    std::condition_variable changed;
    std::list<Change> waiting;
    std::vector<Files::Fault> faults; // nobody has heard of yet
    int vainTries = 0;                // on a full disk
    bool isFull = false, isAwaited = false, isEnding = false;
    std::thread thread;
};

class DesktopFiles : public Files {
public:
    DesktopFiles(std::string data, std::string cache, float retry) : ofPlayer(retry), ofCache(retry) {
        dataFolder = std::move(data), cacheFolder = std::move(cache);
    }

    std::optional<std::string> read(const std::string& path) override {
        if (auto change = writerOf(path).find(path)) return std::move(change->bytes);
        std::error_code error;
        if (!fs::is_regular_file(path, error)) return std::nullopt;
        std::ifstream file(path, std::ios::binary);
        std::string bytes(std::istreambuf_iterator<char>(file), {});
        if (file.bad() || !file.is_open()) return std::nullopt;
        return bytes;
    }

    void write(const std::string& path, std::string bytes) override { writerOf(path).add({path, std::move(bytes)}); }
    void remove(const std::string& path) override { writerOf(path).add({path, std::nullopt}); }

    std::vector<std::string> list(const std::string& folder) override {
        const auto waiting = writerOf(folder + "/").namesIn(folder); // first: what is made meanwhile is seen twice, not never
        std::set<std::string> names;
        std::error_code error;
        for (const auto& entry : fs::directory_iterator(folder, error))
            if (entry.is_regular_file(error) && entry.path().extension() != UNFINISHED) names.insert(entry.path().filename());
        for (const auto& [name, isThere] : waiting)
            if (isThere)
                names.insert(name);
            else
                names.erase(name);
        return {names.begin(), names.end()};
    }

    bool has(const std::string& path) override {
        if (const auto change = writerOf(path).find(path)) return change->bytes.has_value();
        std::error_code error;
        return fs::is_regular_file(path, error);
    }

    void move(const std::string& from, const std::string& to) override {
        writerOf(from).finish();
        rename(from.c_str(), to.c_str());
    }

    void finish() override { ofPlayer.finish(); }
    std::vector<Fault> takeFaults() override {
        std::vector<Fault> faults = ofPlayer.takeFaults();
        std::ranges::move(ofCache.takeFaults(), std::back_inserter(faults));
        return faults;
    }

private:
    BackgroundWriter& writerOf(const std::string& path) { return path.starts_with(cacheFolder + "/") ? ofCache : ofPlayer; }

    BackgroundWriter ofPlayer, ofCache; // hundreds of downloaded levels never hold up what the player has won
};

class StoredPreferences : public MemoryPreferences {
public:
    StoredPreferences(Files& files, Log& log) : files(files), path(files.dataFolder + "/preferences.json") {
        const auto text = files.read(path);
        if (const auto fault = text ? readJson(*text, *this) : std::nullopt)
            log.error(concat("The settings in ", path, " are damaged, line ", fault->line, ": ", fault->text));
        saved = writeJson(*this);
    }
    void save() override {
        std::string now = writeJson(*this);
        if (now == saved) return;
        files.write(path, now);
        saved = std::move(now);
    }
    template <class J> void json(J& j) { j("numbers", numbers), j("texts", texts); }
private:
    Files& files;
    const std::string path;
    std::string saved; // what the file says, or soon will
};

}

std::unique_ptr<Files> desktopFiles(std::string dataFolder, std::string cacheFolder, float retry) {
    return std::make_unique<DesktopFiles>(std::move(dataFolder), std::move(cacheFolder), retry);
}
bool claimFolder(const std::string& dataFolder) {
    std::error_code error;
    createFolder(dataFolder, error);
    const int folder = open(dataFolder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); // stays open, and with it the lock
    for (int tries = 0; flock(folder, LOCK_EX | LOCK_NB) != 0; ++tries) {
        if (errno != EWOULDBLOCK) return true; // nobody can know
        if (tries == 30) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return true;
}
std::unique_ptr<Preferences> preferencesIn(Files& files, Log& log) { return std::make_unique<StoredPreferences>(files, log); }
