/*
 * Plays a level by itself many times to find how many moves give the wished share of wins, and
 * puts into words what is wrong with the outcome. tune first has the level played with plenty of
 * moves and reads from the attempts how many would have been enough, then corrects that number by
 * trials with the real limit. Each attempt is one playOnce with its own seed, and sumUp condenses
 * a series into a TrialPlay, which faultsOf judges. The first fault ends a series, so only its
 * last attempt can carry one.
 */
#include "level_maker/trial.h"

#include "app/automatic_player.h"
#include "board/model/level_model.h"
#include "board/refill/reshuffle_panel.h"
#include "level_maker/level_text.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <random>

namespace {

constexpr int ATTEMPTS = 500, ATTEMPTS_FOR_AMOUNTS = 60, MOVES_TO_MEASURE = 70;
constexpr int FIRST_TO_FIT = 1, FIRST_TO_TRY = 10001; // seeds: moves suit the boards that they were fitted to
constexpr int FEWEST_MOVES = 12, MOST_MOVES = 45, GOOD_FEWEST = 18, GOOD_MOST = 30, FIRST_FREE_LEVEL = 13;
constexpr unsigned PRACTISED_FROM = 60; // level
constexpr int CHANGES_OF_AMOUNTS = 6, CORRECTIONS = 4, LEAST_AMOUNT = 5;
constexpr double STEP_OF_AMOUNTS = 0.2, TOLERANCE = 8, SHARE_OF_A_MOVE = 10; // percent
constexpr float FRAME = 1 / 30.f, LONGEST_MOVE = 120;

struct Attempt {
    bool isWon = false;
    int moves = 0, turns = 0, reshuffles = 0; // moves: that it took of those given; a turn may have given some
    int movesLeft = 0;
    double missing = 0, seconds = 0, slowest = 0;
    std::string fault;
};

// The mean share still missing over all targets: with 15 of 20 and 12 of 10 it is (0.25 + 0) / 2 =
// 0.125. A target with a limit of zero counts as reached, but still takes part in the mean.
double missingOf(const LevelTargets& targets) {
    double missing = 0;
    for (const auto& [key, target] : targets.levelTargets)
        if (target.limitCount > 0) missing += 1 - std::min(1.0, static_cast<double>(target.currentCount) / target.limitCount);
    return missing / static_cast<double>(std::max<std::size_t>(1, targets.levelTargets.size()));
}

// Begins with the moves that the level teaches, as everybody has to. In the first level it sees every second good move, the
// others take what a hint would show; in each later one it sees more.
class Player {
public:
    Player(PlayedLevel& level, const LevelPlan& plan, int seed)
        : level(level), automatic(level), practice(plan.level), luck(static_cast<unsigned>(seed)) {
        if (plan.lesson) taught.assign(plan.lesson->moves.begin(), plan.lesson->moves.end());
    }
    bool play() { // false: there is no move
        // The draw is from 0 to 119 and must lie below 60 plus the level for the automatic player
        // to move: at level 30 that is three times in four, from level 60 on it is certain.
        if (taught.empty())
            return luck() % (2 * PRACTISED_FROM) < PRACTISED_FROM + practice ? automatic.play() : level.playBestMove();
        level.swap(taught.front().from, taught.front().to);
        taught.pop_front();
        return true;
    }

private:
    PlayedLevel& level;
    AutomaticPlayer automatic;
    const unsigned practice;
    std::mt19937 luck;
    std::deque<Lesson::Move> taught;
};

Attempt playOnce(const LevelPlan& plan, const std::string& file, int seed) {
    PlayedLevel level({plan.level, file}, static_cast<std::uint64_t>(seed), FRAME);
    Player player(level, plan, seed);
    const int given = level.moves();
    Attempt attempt;
    // This event belongs to no single level and outlives the attempt, while the listener writes
    // into a local variable. Hence it has to be removed again before the function returns.
    const Listener reshuffle = ReshufflePanel::needToStartLogicReshuffle.add([&] { ++attempt.reshuffles; });
    level.controller().onWinFlowStarted.add([&] { attempt.isWon = true; });
    // A win counts from the start of its flow, before the level reports its end, so that the moves
    // left can still be read.
    const auto isOver = [&] { return attempt.isWon || level.end() != PlayedLevel::End::NONE; };

    const float begin = level.now();
    while (!isOver() && attempt.fault.empty()) {
        const float before = level.now();
        if (level.isSettled() && !player.play()) attempt.fault = "seed " + std::to_string(seed) + ": no move is left";
        ++attempt.turns;
        // One frame runs before the board is asked whether it has settled, so a turn takes up some
        // time even if the board still looks at rest after the swap.
        do { // no further than to the win: its feast spends the moves that are left
            level.frame();
        } while (!isOver() && !level.isSettled() && level.now() < before + LONGEST_MOVE);
        if (!isOver() && !level.isSettled()) attempt.fault = "seed " + std::to_string(seed) + " never comes to rest";
        attempt.slowest = std::max<double>(attempt.slowest, level.now() - before);
    }
    ReshufflePanel::needToStartLogicReshuffle.remove(reshuffle);
    attempt.movesLeft = level.moves();
    attempt.moves = given - attempt.movesLeft;
    attempt.seconds = level.now() - begin;
    if (!attempt.isWon) attempt.missing = missingOf(level.board().targets);
    return attempt;
}

std::string fileOf(const LevelPlan& plan, const Shape& shape, int moves) {
    return printLevelFile({plan.level}, printLevel(compose(plan, shape, moves)));
}

// Gives fewer attempts than asked for when one has a fault, which is then the last. Callers may
// look at back() as long as they ask for at least one.
std::vector<Attempt> play(const LevelPlan& plan, const std::string& file, int attempts, int firstSeed = FIRST_TO_FIT) {
    std::vector<Attempt> played;
    for (int seed = firstSeed; seed < firstSeed + attempts; ++seed) {
        played.push_back(playOnce(plan, file, seed));
        if (!played.back().fault.empty()) break;
    }
    return played;
}

TrialPlay sumUp(const std::vector<Attempt>& attempts) {
    TrialPlay sum;
    double seconds = 0, missing = 0;
    int turns = 0;
    std::vector<int> left;
    for (const Attempt& attempt : attempts) {
        if (attempt.isWon) left.push_back(attempt.movesLeft);
        ++sum.attempts, sum.wins += attempt.isWon, sum.reshuffles += attempt.reshuffles;
        seconds += attempt.seconds, turns += attempt.turns, missing += attempt.missing;
        sum.slowestMove = std::max(sum.slowestMove, attempt.slowest);
        if (!attempt.fault.empty()) sum.fault = attempt.fault;
    }
    // The median of the won attempts, the upper one of two in the middle: 2, 5, 7, 9 gives 7.
    // Without a win it stays 0.
    std::ranges::sort(left);
    if (!left.empty()) sum.movesLeft = left[left.size() / 2];
    sum.secondsPerMove = seconds / std::max(1, turns);
    sum.missing = missing / std::max(1, sum.attempts - sum.wins);
    return sum;
}

// After so many moves the wished share of attempts was won.
int movesFor(double share, const std::vector<Attempt>& attempts) {
    // Lost attempts count as the full 70 moves and so sort to the end. For a share of 80 among 60
    // attempts the 48th smallest number is taken; if fewer than 48 were won, the answer is 70. The
    // clamp keeps a share of 0 at the first attempt, and there must be at least one.
    std::vector<int> moves;
    for (const Attempt& attempt : attempts) moves.push_back(attempt.isWon ? attempt.moves : MOVES_TO_MEASURE);
    std::ranges::sort(moves);
    const auto place = static_cast<std::size_t>(std::ceil(share / 100 * static_cast<double>(moves.size())));
    return moves[std::clamp<std::size_t>(place, 1, moves.size()) - 1];
}

// More or fewer gems, in steps of a fifth. False when there is nothing to change.
bool changeAmounts(LevelPlan& plan, bool isMore) {
    bool isChanged = false;
    for (Goal& goal : plan.goals) {
        if (!goal.name.ends_with("_gem") || goal.name == "multicolor_gem") continue;
        // An amount of 40 becomes 32 or 48. Small amounts change by at least one, or rounding
        // would leave them where they are.
        const int step = std::max(1, static_cast<int>(std::lround(goal.amount * STEP_OF_AMOUNTS)));
        const int amount = std::max(LEAST_AMOUNT, goal.amount + (isMore ? step : -step));
        // At the least amount a goal asked for fewer gems stays as it is; once that holds for all
        // of them, the result is false and tune stops.
        isChanged |= std::exchange(goal.amount, amount) != amount;
    }
    return isChanged;
}

}

TrialPlay tryLevel(const LevelPlan& plan, const std::string& file) { return sumUp(play(plan, file, ATTEMPTS, FIRST_TO_TRY)); }

Tuned tune(LevelPlan plan, const Shape& shape) {
    const int fewest = plan.level < FIRST_FREE_LEVEL ? 1 : GOOD_FEWEST;
    int moves = 0;
    // Up to six changes make up to seven rounds. The last round only measures, so that the moves
    // found belong to the amounts that are kept. Too few moves call for more gems, too many for
    // fewer.
    for (int change = 0;; ++change) {
        const bool isLast = change == CHANGES_OF_AMOUNTS;
        auto attempts = play(plan, fileOf(plan, shape, MOVES_TO_MEASURE), ATTEMPTS_FOR_AMOUNTS);
        moves = movesFor(plan.wins, attempts);
        if (!attempts.back().fault.empty() || isLast) break;
        if ((moves >= fewest && moves <= GOOD_MOST) || !changeAmounts(plan, moves < fewest)) break;
    }

    // Where nearly everybody shall win, a few unlucky attempts decide: it takes many to see them.
    if (moves < MOVES_TO_MEASURE) moves = movesFor(plan.wins, play(plan, fileOf(plan, shape, MOVES_TO_MEASURE), ATTEMPTS));
    // In points of the win rate: 4 for a wished 70, but 2.5 for 95, where less room is left above.
    const double closeEnough = std::min(TOLERANCE, 100.0 - plan.wins) / 2;

    // The refill looks at the moves that are left, so the share differs a little with them.
    Tuned best;
    std::map<int, TrialPlay> tried;
    const auto distance = [&](const TrialPlay& play) { return std::abs(play.winRate() - plan.wins); };
    // Stops as soon as a number of moves comes up again, since its seeds would be the same and the
    // search would go back and forth.
    for (int i = 0; i < CORRECTIONS && !tried.contains(moves); ++i) {
        const TrialPlay play = tryLevel(plan, fileOf(plan, shape, moves));
        tried[moves] = play;
        // Zero moves in best mean that nothing has been tried yet.
        if (!best.moves || distance(play) < distance(best.play)) best.moves = moves, best.play = play;
        if (!play.fault.empty() || distance(best.play) <= closeEnough) break;
        // One move for every ten points, at least one: with 46 wins of 100 where 70 are wished, 24
        // points give two more moves. The step starts from the best trial so far, not from the
        // latest.
        const int step = std::max(1, static_cast<int>(std::lround(distance(best.play) / SHARE_OF_A_MOVE)));
        moves = std::max(1, best.moves + (best.play.winRate() < plan.wins ? step : -step));
    }
    for (const Goal& goal : plan.goals) best.amounts.push_back(goal.amount);
    return best;
}

// 2.84 becomes 28 tenths and so "2.8". The value must not be negative, as the remainder would
// bring a sign of its own.
std::string tenths(double value) {
    const long all = std::lround(10 * value);
    return std::to_string(all / 10) + "." + std::to_string(all % 10);
}

std::vector<std::string> faultsOf(const TrialPlay& play, const LevelPlan& plan, int moves) {
    constexpr double MOST_MISSING = 0.25, MOST_MOVES_LEFT = 0.37, SLOWEST_AVERAGE = 2.5, SLOWEST = 20;
    constexpr int FEWEST_LOST = 10; // fewer say nothing of those who lose
    constexpr int FEWEST_MOVES_LEFT = 2;
    std::vector<std::string> faults;
    const auto tell = [&](std::string text) { faults.push_back("level " + std::to_string(plan.level) + ": " + std::move(text)); };
    const auto figure = [](double value) { return std::to_string(std::lround(value)); };
    if (!play.fault.empty()) tell(play.fault);
    if (std::abs(play.winRate() - plan.wins) > TOLERANCE)
        tell("won in " + figure(play.winRate()) + " of 100 attempts, wished are " + std::to_string(plan.wins));
    if (plan.level >= FIRST_FREE_LEVEL && (moves < FEWEST_MOVES || moves > MOST_MOVES))
        tell("takes " + std::to_string(moves) + " moves");
    if (plan.level >= FIRST_FREE_LEVEL && play.movesLeft > MOST_MOVES_LEFT * moves)
        tell("is over too early: " + std::to_string(play.movesLeft) + " of " + std::to_string(moves) + " moves are left over");
    // movesLeft is also 0 when no attempt was won, so such a level is told of here as well.
    if (plan.complexity() == 0 && play.movesLeft < FEWEST_MOVES_LEFT) tell("is easy, but mostly won with the last moves");
    if (play.attempts - play.wins >= FEWEST_LOST && play.missing > MOST_MISSING)
        tell("lost attempts miss " + figure(100 * play.missing) + " % of the goals");
    if (play.secondsPerMove > SLOWEST_AVERAGE) tell("a move takes " + tenths(play.secondsPerMove) + " s on average");
    if (play.slowestMove > SLOWEST) tell("a move took " + figure(play.slowestMove) + " s");
    // All reshuffles are added up: among 500 attempts 167 of them are enough, since 3 * 167 = 501.
    if (3 * play.reshuffles > play.attempts) tell("is dealt anew in more than one of three attempts");
    return faults;
}
