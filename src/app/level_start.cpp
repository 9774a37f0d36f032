/*
 * Turns a number or a file's name into a checked choice of level and makes the session play it.
 * One object is registered as both progression and loader, so which level is current and what it
 * holds come from the same place. It gives out the chosen document under its own number and takes
 * other levels from the stored ones.
 */
#include "app/level_start.h"
#include "app/options.h"
#include "core/app_services.h"
#include "core/profile_services.h"
#include "core/serialised_text.h"
#include "core/session.h"
#include "engine/resources.h"
#include "engine/text.h"

#include <charconv>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace {

constexpr std::string_view BUILT_IN = "Data/Levels/";

bool isBuiltIn(int number) { return resources::text(concat(BUILT_IN, std::to_string(number))).has_value(); }

// The chosen level, then the built-in ones that follow it.
class ChosenLevel : public ILevelProgression, public ILevelLoader {
public:
    explicit ChosenLevel(const LevelChoice& choice) : chosen{choice.number, 0}, current(chosen) {
        if (!choice.document.empty()) level = parse(choice.document);
    }

    LevelID getCurrentLevelId() const override { return current; }
    void setCurrentLevel(int levelId, int version) override { current = {levelId, version}; }
    LevelID getMaxLevel() const override { // a file may bring a level of its own after all others
        const LevelID last = service<ILevelPersistenceMetadata>().getMaxLevel();
        return chosen.id > last.id ? chosen : last;
    }
    void gotoNextLevel() override {
        // May go one past the last: if that is 300, current stops at 301.
        if (current.id <= getMaxLevel().id) ++current.id; // the lobby tells when there are no more
    }
    void gotoPreviousLevel() override { current.id = std::max(1, current.id - 1); }

    std::shared_ptr<const LevelVO> load(LevelID levelId) override {
        // Only the id is compared, so the document is given out whichever version is asked for.
        if (level && levelId.id == chosen.id) return level;
        const auto stored = service<ILevelPersistenceManager>().getLevel(levelId);
        return stored ? stored->data() : nullptr;
    }

    static std::shared_ptr<const LevelVO> parse(const std::string& text) {
        const JsonDocument document(text);
        auto read = std::make_shared<LevelVO>();
        // The level may lie under "data" or be the whole document. The fault is asked for again
        // afterwards, since reading can find one in text that was parsed well.
        if (!document.fault()) document.root().find("data").value_or(document.root()).read(*read);
        if (document.fault())
            throw BadOption{concat("Line ", std::to_string(document.fault()->line), " of the level: ", document.fault()->text)};
        return read;
    }

private:
    const LevelID chosen;
    LevelID current;
    std::shared_ptr<const LevelVO> level;
};

}

LevelChoice readLevelChoice(const std::string& numberOrFile) {
    LevelChoice choice;
    const char* const end = numberOrFile.data() + numberOrFile.size();
    // Counts as a number only if it is one to its last character: 12 is a level, 12a the name of a
    // file.
    if (const auto read = std::from_chars(numberOrFile.data(), end, choice.number); read.ec == std::errc() && read.ptr == end) {
        if (!isBuiltIn(choice.number)) throw BadOption{concat("There is no level ", numberOrFile, ".")};
        return choice;
    }
    std::ifstream file(numberOrFile, std::ios::binary);
    // On some platforms a folder can be opened like a file, so it is ruled out separately.
    if (!file || std::filesystem::is_directory(numberOrFile))
        throw BadOption{concat("There is no level file ", numberOrFile, ".")};
    choice.document.assign(std::istreambuf_iterator<char>(file), {});
    // Text that can't be unwrapped is kept as it was read.
    if (const auto unwrapped = unwrapText(choice.document)) choice.document = *unwrapped;
    const auto level = ChosenLevel::parse(choice.document);
    if (const auto faults = checkLevel(*level); !faults.empty()) throw BadOption{concat(numberOrFile, ": ", faults.front())};
    LevelVersionContainerVO container;
    // readJson returns a fault or nothing, so the number is taken over only when reading went
    // well. The next line raises 0 and less to 1.
    if (!readJson(choice.document, container)) choice.number = container.level;
    choice.number = std::max(1, choice.number);
    return choice;
}

void startWithLevel(const LevelChoice& choice) {
    IServiceLocator& locator = *GameSession::getServiceLocator();
    // Comes first, because the locator takes over the object here, while the two interfaces below
    // only get pointers to it.
    locator.registerService(std::make_unique<ChosenLevel>(choice));
    locator.registerService<ILevelProgression>(&service<ChosenLevel>());
    locator.registerService<ILevelLoader>(&service<ChosenLevel>());
}
