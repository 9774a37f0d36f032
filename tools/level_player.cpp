// Plays a level without a window and prints what happens, one event a line.

#include "film.h"

#include "app/automatic_player.h"
#include "app/options.h"
#include "app/played_level.h"
#include "board/model/board_text.h"
#include "board/refill/decision_maker.h"
#include "engine/names.h"
#include "engine/services.h"
#include "engine/text.h"

#include <cstdio>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <stdexcept>

namespace {

constexpr const char* USAGE = "usage: level-player LEVEL [--seed N] [--touches FILE] [--auto ATTEMPTS] [--frame SECONDS] "
                              "[--film DIR [--size WxH] [--rate N]]";
constexpr const char* HELP = R"(LEVEL is a number, for the level as it was last built, or a file: levels/40.json
Each line of the touches waits until the board has settled, unless it begins with &. Cells are column,row from the top left:

  swap 2,0 2,1     tap 4,4     wait 1.5
  new 3 r b V      what enters column 3 next, as board_text.h writes pieces
  hold 2,0         drag 2,0 0.3,0 moves the finger by a share of a cell; free lifts it
  film NAME        draws all that follows, up to the line cut
)";
constexpr int BAD_INPUT = 2;
constexpr float SWAP_TIME = 0.35f; // seconds after which a swap has spent its move, or was refused

// What the command line asks for. With attempts above zero the level plays by itself; otherwise
// the touches are carried out, and without a touch file there are none.
struct Plan {
    std::string level, touches;
    std::uint64_t seed = 1;
    int attempts = 0;
    float frameTime = 1 / 30.f;
    std::string film; // folder; none: nothing is drawn
    Vec2 size = Setup{}.screen;
    int picturesASecond = 30;
};

// Which fields are filled depends on the word; the others keep their defaults.
struct Step { // one line of the touch file
    bool isAtOnce = false;
    std::string line, word;
    std::vector<GridPosition> cells;
    float seconds = 0;
    int column = 0;
    std::vector<std::string> pieces;
    Vec2 way;         // shares of a cell
    std::string name; // of a film
};

// Reads only the form of a line. Whether its cells exist and its pieces have a meaning shows when
// TouchedRun carries it out.
Step readStep(const std::string& line, int number) {
    const auto wrong = [&] { return BadOption{"Line " + std::to_string(number) + " of the touches makes no sense: " + line}; };
    Step step;
    step.isAtOnce = line.starts_with('&');
    // Needs a line with more than blanks and &, which readSteps makes sure of; otherwise there
    // would be no place to cut at.
    step.line = line.substr(line.find_first_not_of("& "));
    std::istringstream words(step.line);
    words >> step.word;
    const std::map<std::string, std::size_t> cellsOf{{"swap", 2}, {"tap", 1}, {"hold", 1}, {"drag", 1}};
    if (const auto known = cellsOf.find(step.word); known != cellsOf.end()) {
        GridPosition cell;
        // The number of cells is checked before anything is read. In "drag 2,0 0.3,0" the loop
        // thus stops after the cell 2,0 and leaves 0.3,0 in the stream for the way.
        for (char comma; step.cells.size() < known->second && words >> cell.x >> comma >> cell.y && comma == ',';)
            step.cells.push_back(cell);
        if (step.cells.size() != known->second) throw wrong();
        char comma = 0;
        if (step.word == "drag" && !(words >> step.way.x >> comma >> step.way.y && comma == ',')) throw wrong();
    } else if (step.word == "wait") {
        if (!(words >> step.seconds) || step.seconds < 0) throw wrong();
    } else if (step.word == "new") {
        if (!(words >> step.column)) throw wrong();
        for (std::string piece; words >> piece;) step.pieces.push_back(piece);
        if (step.pieces.empty()) throw wrong();
    } else if (step.word == "film") {
        // The name has to be a single one, without a path in it.
        if (!(words >> step.name) || step.name.find('/') != std::string::npos) throw wrong();
    } else if (step.word != "free" && step.word != "cut")
        throw wrong();
    return step;
}

std::vector<Step> readSteps(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw BadOption{"There is no file " + path + "."};
    std::vector<Step> steps;
    int number = 0;
    // Skipped lines are counted too, so that a message gives the number an editor shows. A # makes
    // a remark only at the very start of a line.
    for (std::string line; std::getline(file, line);)
        if (++number; line.find_first_not_of("& \t\r") != std::string::npos && !line.starts_with('#'))
            steps.push_back(readStep(line, number));
    return steps;
}

// Prints what changes from frame to frame.
class Reporter {
public:
    // The first look is taken here, so that later ones tell only what has changed since. see()
    // reads the level, which is why that member is declared before seen.
    explicit Reporter(PlayedLevel& level) : level(level), seen(see()) { printBoard(); }

    void printBoard() const { std::cout << "board\n" << ::printBoard(level.board()) << std::flush; }

    void look() {
        // The old look is not const because asking it for an unknown key adds a zero. A piece that
        // was not there before thus counts as having the bonus of value zero, and a new target as
        // having a count of zero.
        Seen before = std::exchange(seen, see());
        if (seen.moves != before.moves) std::cout << "moves " << seen.moves << '\n';
        for (const Cell* cell : level.board().getAllCells()) {
            if (!isContainBonus(cell) || cell->entity->doubleBonusType != DoubleBonusTypes::NONE) continue;
            const BonusTypes kind = cell->entity->bonusType();
            const GridPosition at = cell->positionInModel;
            // The value of the kind picks the letter, so the string has to follow the order of
            // BonusTypes.
            if (before.bonuses[cell->entity] != kind)
                std::cout << "made " << " VHGBR"[static_cast<int>(kind)] << ' ' << at.x << ',' << at.y << '\n';
        }
        for (const auto& [key, target] : level.board().targets.levelTargets)
            if (before.counts[key] != target.currentCount)
                std::cout << "target " << key << ' ' << target.currentCount << '/' << target.limitCount << '\n';
    }

private:
    // The pieces serve only as keys here. One that has left the board since is compared by its
    // address and not looked into.
    struct Seen {
        int moves = 0;
        std::map<const Entity*, BonusTypes> bonuses;
        std::map<int, int> counts; // of the targets
    };
    Seen see() const {
        Seen now{.moves = level.moves(), .bonuses = {}, .counts = {}};
        for (const Cell* cell : level.board().getAllCells())
            if (isContainBonus(cell)) now.bonuses[cell->entity] = cell->entity->bonusType();
        for (const auto& [key, target] : level.board().targets.levelTargets) now.counts[key] = target.currentCount;
        return now;
    }

    PlayedLevel& level;
    Seen seen;
};

// Carries out a touch file on one level. Time passes only in frame(), which also looks for
// changes, so everything printed follows the clock of the level and not that of the computer.
class TouchedRun {
public:
    TouchedRun(const Plan& plan, const LevelChoice& choice)
        : level(choice, plan.seed, plan.frameTime, plan.size), reporter(level) {
        if (!plan.film.empty()) film.emplace(level.game(), plan.film, plan.picturesASecond);
    }

    // A line with & is carried out while the pieces still move; any other waits for rest first.
    // Once the level has ended, the remaining lines are dropped, and the last settle lets the
    // final touch run its course.
    void play(const std::vector<Step>& steps) {
        for (const Step& step : steps) {
            if (!step.isAtOnce) settle();
            if (level.end() != PlayedLevel::End::NONE) break;
            carryOut(step);
        }
        settle();
        if (level.end() != PlayedLevel::End::NONE) std::cout << "end " << lowerCase(std::string(nameOf(level.end()))) << '\n';
    }

private:
    void carryOut(const Step& step) {
        // All cells are checked before the first touch, so a swap with one wrong cell does nothing
        // at all.
        for (const GridPosition cell : step.cells)
            if (!level.board().isCellExist(cell)) throw BadOption{"There is no cell for this touch: " + step.line};
        if (step.word == "wait") return wait(step.seconds);
        // Without a film folder the lines film and cut have no effect, so the same touch file
        // serves with and without pictures.
        if (step.word == "film" && film) film->begin(step.name);
        if (step.word == "cut" && film) film->cut();
        if (step.word == "film" || step.word == "cut") return;
        if (step.word == "new") return enter(step);

        std::cout << "touch " << step.line << '\n';
        // From here settle() has something to wait for, and its time limit counts from the latest
        // touch. The words handled above do not start it anew.
        touchedAt = level.now(), isSettled = false;
        if (step.word == "tap") return level.tap(step.cells[0]);
        if (step.word == "hold" || step.word == "drag") return level.hold(step.cells[0], step.way);
        if (step.word == "free") return level.letGo();
        // The moves are noted before the swap, as look() later compares them with what is left.
        swaps.push_back({level.now(), level.moves()});
        level.swap(step.cells[0], step.cells[1]);
        look();
    }

    void enter(const Step& step) {
        const BadOption wrong{"These pieces can't enter the board: " + step.line};
        // The column is checked first; a piece that can't be read shows only in next(), whose
        // logic_error becomes the same message.
        if (level.board().getColumn(step.column).empty()) throw wrong;
        std::string pieces;
        for (const std::string& piece : step.pieces) pieces += piece + ' ';
        try {
            level.next(step.column, pieces);
        } catch (const std::logic_error&) { // it names no piece
            throw wrong;
        }
    }

    void wait(float seconds) {
        const float begin = level.now();
        while (level.now() < begin + seconds && level.end() == PlayedLevel::End::NONE) frame();
    }

    void settle() {
        // At the start the board counts as settled, so a first touch goes out without a frame
        // before it.
        while (!isSettled && level.end() == PlayedLevel::End::NONE) {
            frame();
            if (level.now() > touchedAt + LONGEST_TURN) throw BadOption{"The board never comes to rest."};
            // A swap without a verdict keeps the board from counting as settled, even if nothing
            // moves. Otherwise "refused" could appear after "settled", or not before the next
            // touch.
            if (!level.isSettled() || !swaps.empty()) continue;
            isSettled = true;
            std::printf("settled %.2f\n", level.now() - touchedAt);
            std::fflush(stdout);
            reporter.printBoard();
        }
    }

    void frame() {
        level.frame();
        look();
    }

    void look() {
        // Until the board is complete nothing is compared, and the first look afterwards tells the
        // difference all at once.
        if (!level.controller().isFullyGenerated) return;
        reporter.look();
        // Each good swap spends a move when its pieces have arrived.
        if (!swaps.empty() && level.now() > swaps.front().at + SWAP_TIME) {
            // With two quick swaps at 20 moves both note 20. If 19 are left when the first is
            // judged, it was good, and the second now has to get below 19 to be good as well.
            // Without that correction it would pass on the move of the first.
            if (level.moves() >= swaps.front().moves)
                std::cout << "refused\n";
            else
                for (Swap& later : swaps) --later.moves;
            swaps.erase(swaps.begin());
        }
    }

    struct Swap {
        float at;
        int moves;
    };
    static constexpr float LONGEST_TURN = 120;
    // The order matters: the reporter and the film are built from the level, so it has to come
    // before them and go after them.
    PlayedLevel level;
    Reporter reporter;
    std::optional<Film> film;
    std::vector<Swap> swaps; // not known yet whether they are good
    float touchedAt = 0;
    bool isSettled = true;
};

// Each attempt has a seed of its own, counted up from the given one: --seed 5 --auto 3 plays 5, 6
// and 7. A single attempt can be repeated by giving its seed.
void playByItself(const Plan& plan, const LevelChoice& choice) {
    int won = 0;
    for (int attempt = 1; attempt <= plan.attempts; ++attempt) {
        PlayedLevel level(choice, plan.seed + attempt - 1, plan.frameTime);
        AutomaticPlayer player(level);
        const float begin = level.now();
        int turns = 0, movesLeft = 0; // at the win: the feast after it spends them
        // If the level is lost this never runs, and the line for the attempt says 0 moves.
        level.controller().onWinFlowStarted.add([&] { movesLeft = level.moves(); });
        while (level.end() == PlayedLevel::End::NONE) {
            // Only turns in which a move was found are counted; without one the level just runs on
            // until it settles or ends.
            if (level.isSettled() && player.play()) ++turns;
            if (!level.settle()) throw BadOption{"The board never comes to rest."};
        }
        won += level.end() == PlayedLevel::End::WIN;
        std::printf("attempt %d %s moves %d turns %d seconds %.1f\n", attempt,
                    level.end() == PlayedLevel::End::WIN ? "win" : "fail", movesLeft, turns, level.now() - begin);
        std::fflush(stdout);
    }
    std::printf("won %d of %d\n", won, plan.attempts);
}

Plan readPlan(const std::vector<std::string>& words) {
    Plan plan;
    for (auto word = words.begin(); word != words.end(); ++word) {
        if (!word->starts_with("--")) {
            if (!plan.level.empty()) throw BadOption{USAGE};
            plan.level = *word;
            continue;
        }
        const std::string option = *word;
        // Every option takes a value, so one at the end of the line is an error.
        if (++word == words.end()) throw BadOption{USAGE};
        // For numbers the stream must be used up after reading, which refuses "5x". An unknown
        // option ends in the false of the chain below and shows the usage as well.
        std::istringstream value(*word);
        if (option == "--touches")
            plan.touches = *word;
        else if (option == "--film")
            plan.film = *word;
        else if (option == "--size")
            plan.size = readSize(*word);
        else if (!(option == "--seed"    ? bool(value >> plan.seed)
                   : option == "--auto"  ? value >> plan.attempts && plan.attempts > 0
                   : option == "--rate"  ? value >> plan.picturesASecond && plan.picturesASecond > 0
                   : option == "--frame" ? value >> plan.frameTime && plan.frameTime > 0 && plan.frameTime <= 1
                                         : false) ||
                 !value.eof())
            throw BadOption{USAGE};
    }
    if (plan.level.empty()) throw BadOption{USAGE};
    return plan;
}

}

int main(int count, char** words) {
    if (count == 2 && std::string_view(words[1]) == "--help") {
        std::cout << USAGE << "\n\n" << HELP;
        return 0;
    }
    try {
        // The words, the level and the whole touch file are read before anything is played, so a
        // mistake in the last line shows at once. With --auto the touches are still read, but not
        // carried out.
        const Plan plan = readPlan({words + 1, words + count});
        const LevelChoice choice = readLevelChoice(plan.level);
        const std::vector<Step> steps = plan.touches.empty() ? std::vector<Step>() : readSteps(plan.touches);
        if (plan.attempts > 0)
            playByItself(plan, choice);
        else
            TouchedRun(plan, choice).play(steps);
    } catch (const BadOption& wrong) {
        // A board that never comes to rest ends here too, with the same exit code as a wrong
        // option.
        std::cerr << wrong.sentence << '\n';
        return BAD_INPUT;
    }
}
