// Composes the files in levels/ from the plan of levels: level-maker [FIRST-LAST ...] [--tune | --try] [--sheet FILE.png]

#include "app/level_doubts.h"
#include "app/level_start.h"
#include "app/options.h"
#include "engine/binary.h"
#include "level_maker/level_text.h"
#include "level_maker/processes.h"
#include "level_maker/sheet.h"
#include "level_maker/trial.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <sstream>

namespace {

constexpr const char* USAGE = "usage: level-maker [FIRST-LAST ...] [--tune | --try] [--sheet FILE.png], in the project's folder";
constexpr const char* FOLDER = "levels";
constexpr const char* MADE = "levels/made.tsv";
// These words stand in the last column of the list, and isComposed compares with them. If the
// first one changed, levels listed under the old word would count as edited by hand.
constexpr std::string_view BY_MAKER = "composed", BY_HAND = "edited";
// For a level that has no readable file to take its moves from.
constexpr int UNTUNED_MOVES = 30;

struct Order {
    std::vector<std::pair<int, int>> ranges; // none: all levels
    bool tunes = false, tries = false;
    std::string sheet;
    // Both ends belong to a range.
    bool asksFor(int level) const {
        const auto holds = [=](const auto& range) { return level >= range.first && level <= range.second; };
        return ranges.empty() || std::ranges::any_of(ranges, holds);
    }
};

// Flags and ranges may come in any order. A word that is no flag has to be a range, so --sheet
// without a file name after it ends in the usage line too.
Order readOrder(const std::vector<std::string>& words) {
    Order order;
    for (auto word = words.begin(); word != words.end(); ++word) {
        if (*word == "--tune")
            order.tunes = true;
        else if (*word == "--try")
            order.tries = true;
        else if (*word == "--sheet" && word + 1 != words.end())
            order.sheet = *++word;
        else {
            std::istringstream range(*word);
            char to = 0;
            int first = 0, last = 0;
            if (!(range >> first)) throw BadPlan{USAGE};
            last = first;
            // "12-15" gives 12, '-' and 15. "12" has nothing left to read, so last stays 12. "12-"
            // and "12x" are refused.
            if (range >> to && (to != '-' || !(range >> last))) throw BadPlan{USAGE};
            order.ranges.emplace_back(first, last);
        }
    }
    return order;
}

std::string read(const std::string& path) { // empty: there is no such file
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Gives nothing if the document reports a fault once the level has been read from its "data".
std::optional<LevelVO> readLevel(const std::string& file) {
    const JsonDocument document(file);
    LevelVO level;
    if (const auto data = document.root().find("data")) data->read(level);
    return document.fault() ? std::nullopt : std::optional(std::move(level));
}

struct Made { // a row of the list: the newest version of a level
    // 0 stands for a level that isn't in the list; remember leaves such rows out.
    int version = 0;
    std::string digest; // of its document
    std::string by = std::string(BY_MAKER);
};

// Does one run. The constructor reads shapes, plan and list; run sorts the levels asked for into
// those to compose and those to keep, and the later steps work on files, which store keeps in step
// with the disk.
class Maker {
public:
    Maker(const Order& order) : order(order), shapes(readShapes(std::string(FOLDER) + "/shapes.txt")), plan(readPlan(FOLDER)) {
        // Without a list the loop ends at once, and each level file found counts as edited by
        // hand.
        std::ifstream list(MADE);
        Made row;
        for (int level; list >> level >> row.version >> row.digest >> row.by;) made[level] = row;
    }

    int run() {
        // Only the ends of a range need a row in the plan; numbers between them may be absent.
        for (const auto& [first, last] : order.ranges)
            for (const int number : {first, last})
                if (std::ranges::find(plan, number, &LevelPlan::level) == plan.end())
                    throw BadPlan{"levels/plan.tsv has no row for level " + std::to_string(number)};
        // The whole plan is checked, not only the levels asked for, before any file is written.
        // Later calls of shapes.at rely on it.
        for (const LevelPlan& level : plan)
            if (!shapes.contains(level.shape))
                throw BadPlan{"level " + std::to_string(level.level) + ": there is no shape " + level.shape};
        // These faults don't stop the run. They are printed at its end and turn the exit status
        // into a failure.
        faults = checkPlan(plan, shapes);
        for (LevelPlan& level : plan) {
            if (!order.asksFor(level.level)) continue;
            const std::string file = read(pathOf(level.level));
            if (!file.empty()) files[level.level] = file;
            // Only a level without a file, or one whose file still is what the maker wrote, may be
            // written over.
            if (file.empty() || isComposed(level.level, file))
                toMake.push_back(&level);
            else
                keepEdited(level.level, file);
        }

        if (order.tunes) tuneAll();
        // After a tuning this composes the tuned levels again with the moves just stored. If the
        // document comes out the same, store does nothing; levels that couldn't be played get
        // their file here.
        for (const LevelPlan* level : toMake) make(*level, movesOf(level->level));
        for (const auto& [level, file] : files) checkFile(level, file);
        if (order.tries) tryAll();
        if (!order.sheet.empty()) {
            std::cout << "Drawing " << files.size() << " boards\n";
            if (!drawSheet(files, order.sheet)) faults.push_back("not every board could be drawn");
        }
        for (const std::string& fault : faults) std::cout << fault << '\n';
        return faults.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
    }

private:
    static std::string pathOf(int level) { return std::string(FOLDER) + "/" + std::to_string(level) + ".json"; }

    // Composing again without --tune must not lose the tuned number, so it is taken from the file.
    int movesOf(int level) const { // those of the last tuning
        const auto file = files.find(level);
        const auto before = file == files.end() ? std::nullopt : readLevel(file->second);
        return before ? before->countOfMoves : UNTUNED_MOVES;
    }

    // Compares the digest of the document alone, so version and timestamp play no part. readJson
    // gives something true when it fails. Looking up an unknown level adds an empty row, whose
    // empty digest matches no document.
    bool isComposed(int level, const std::string& file) {
        LevelContainerVO container;
        const Made& last = made[level];
        return !readJson(file, container) && last.by == BY_MAKER && last.digest == hex(md5(container.rawData.text));
    }

    // Storing the same document raises the version if the edit is new and marks the level as
    // edited, so later runs leave it alone as well. Deleting its file hands the level back to the
    // maker.
    void keepEdited(int level, const std::string& file) {
        std::cout << "level " << level << " was edited by hand and stays as it is\n";
        LevelContainerVO container;
        if (!readJson(file, container) && !container.rawData.text.empty()) store(level, container.rawData.text, BY_HAND);
    }

    void make(const LevelPlan& level, int moves) {
        store(level.level, printLevel(compose(level, shapes.at(level.shape), moves)), BY_MAKER);
    }

    // Players who have downloaded a level play their copy until a higher version comes, so each change raises it.
    void store(int level, const std::string& document, std::string_view by) {
        LevelContainerVO before;
        readJson(files[level], before); // version 0: there is no file
        Made& last = made[level];
        const std::string digest = hex(md5(document));
        // The version has to agree too: a file whose version differs from the list is written
        // again.
        if (last.digest == digest && last.version == before.version) return;
        // With 4 in the list and in the file the next version is 5. With 4 in the list and 9 in
        // the file it stays 9, so the number never falls below either. A new level gets 1.
        last = {std::max(last.version + 1, before.version), digest, std::string(by)};
        files[level] = printLevelFile({level, last.version, static_cast<int>(std::time(nullptr))}, document);
        // The temporary stream closes at the end of this statement, so the file is complete before
        // the list names it.
        std::ofstream(pathOf(level), std::ios::binary) << files[level];
        remember(); // at once: long work that is stopped isn't lost
        std::cout << "level " << level << " has version " << last.version << " now\n";
    }

    // By the hundred, each in a process of its own. What `play` returns reaches `ended` as soon as it is there.
    template <class Result> void playAll(const std::vector<LevelPlan*>& levels, auto play, auto ended) {
        std::cout << "Playing " << levels.size() << " levels by the hundred\n" << std::flush;
        // The first function runs in the other process, so what it changes in memory is lost there
        // and its result travels as JSON text. The second one runs here and may change plan, files
        // and faults.
        inProcesses(
            static_cast<int>(levels.size()), [&](int i) { return writeJson(play(*levels[i])); },
            [&](int i, const std::string& text) {
                Result result;
                // A level that brings no readable result becomes a fault, and the others go on.
                if (text.empty() || readJson(text, result))
                    return faults.push_back("level " + std::to_string(levels[i]->level) + " can't be played");
                ended(*levels[i], result);
            });
    }

    void tuneAll() {
        const auto play = [&](const LevelPlan& level) { return tune(level, shapes.at(level.shape)); };
        playAll<Tuned>(toMake, play, [&](LevelPlan& level, const Tuned& tuned) {
            // The amounts go into the plan before make, because compose reads the goals from
            // there. There must be one amount for each goal.
            for (std::size_t goal = 0; goal < level.goals.size(); ++goal) level.goals[goal].amount = tuned.amounts[goal];
            make(level, tuned.moves);
            // Writes the whole table after each level, so a stopped tuning keeps what it has
            // found.
            writeGoalAmounts(FOLDER, plan);
            judge(tuned.play, level, tuned.moves);
        });
    }

    // As they stand, with those that were edited by hand.
    void tryAll() {
        std::vector<LevelPlan*> played;
        // files holds just the levels that were asked for, so the others drop out here.
        for (LevelPlan& level : plan)
            if (files.contains(level.level)) played.push_back(&level);
        const auto play = [&](const LevelPlan& level) { return tryLevel(level, files.at(level.level)); };
        playAll<TrialPlay>(played, play,
                           [&](const LevelPlan& level, const TrialPlay& result) { judge(result, level, movesOf(level.level)); });
    }

    void judge(const TrialPlay& play, const LevelPlan& level, int moves) {
        std::ranges::move(faultsOf(play, level, moves), std::back_inserter(faults));
        std::cout << "level " << level.level << ": " << moves << " moves, won " << play.wins << " of " << play.attempts
                  << ", wished " << level.wins << " %, mostly with " << play.movesLeft << " left, lost ones missed "
                  << std::lround(100 * play.missing) << " %, " << tenths(play.secondsPerMove) << " s a move\n"
                  << std::flush;
    }

    void checkFile(int number, const std::string& file) {
        const auto level = readLevel(file);
        if (!level) return faults.push_back("level " + std::to_string(number) + " can't be read");
        std::vector<std::string> found = checkLevel(*level, LevelCheckFor::MAKERS);
        // Doubts are looked for only in a level that passed the check.
        if (found.empty()) found = doubtsAbout({.number = number, .document = file});
        for (const std::string& fault : found) faults.push_back("level " + std::to_string(number) + ": " + fault);
    }

    void remember() const {
        std::ofstream list(MADE);
        // made also holds the levels that weren't asked for, so writing the list anew keeps their
        // rows.
        for (const auto& [level, last] : made)
            if (last.version > 0) list << level << '\t' << last.version << '\t' << last.digest << '\t' << last.by << '\n';
    }

    const Order order;
    const std::map<std::string, Shape> shapes;
    // Must not grow or be reordered after reading: toMake points into it, and writeGoalAmounts
    // matches it with the table row by row.
    std::vector<LevelPlan> plan;
    std::map<int, Made> made;
    std::map<int, std::string> files; // as they stand now
    std::vector<LevelPlan*> toMake;
    std::vector<std::string> faults;
};

}

int main(int count, char** words) {
    try {
        const Order order = readOrder({words + 1, words + count});
        // The paths are relative, so a wrong working folder shows here, before Maker reads from
        // it.
        if (!std::filesystem::exists(FOLDER)) throw BadPlan{USAGE};
        return Maker(order).run();
    } catch (const BadPlan& wrong) { std::cerr << wrong.sentence << '\n'; } catch (const BadOption& wrong) {
        std::cerr << wrong.sentence << '\n';
    }
    // Reached after a bad order or plan; a run that ends with faults returns EXIT_FAILURE instead.
    return 2;
}
