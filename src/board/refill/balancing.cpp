/*
 * Works out how strongly the refill favours the player: losses, bought moves and a long absence
 * raise the figure, wins and a stock of boosters lower it. The manager counts the absence once,
 * when it is made; each later count reuses that part, works out the others anew and sends the
 * result to the log event. The total is 0 on levels below the configured one and for players with
 * the setting off.
 */
#include "board/refill/balancing.h"

#include "board/refill/algorithm_data.h"
#include "board/refill/decision_maker.h"
#include "core/app_services.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"

#include <algorithm>

namespace {

constexpr int LIGHT_WIN_COUNT = 5; // wins in a row that weigh more than later ones
// Too large for 32 bits; it comes to 10,000,000 ticks a second.
constexpr std::int64_t TICKS_IN_SINGLE_HOUR = 36'000'000'000;

template <class Type> float valueOfFreeOnes(const PlayerBaseBoosters<Type>& boosters) { // in coins, as they are sold in packs
    float coins = 0;
    for (const Type type : VALUES<Type>) {
        const int amount = boosters.getAddAmmountByType(type);
        // A pack of nothing has no price for one piece, and the division below would be by zero.
        if (amount <= 0) continue;
        // A pack of 3 for 900 coins makes one worth 300, so two of them add 600.
        const float priceOfOne = static_cast<float>(boosters.getPriceByType(type)) / static_cast<float>(amount);
        coins += static_cast<float>(boosters.getCount(type, true)) * priceOfOne;
    }
    return coins;
}

float countLooseBonus(int losses, const LevelRtbaConfig& level) {
    // With loseAtt 3, loseRtba 2 and extraB 5, five losses give 3 * 2 + 2 * 5 = 16, and two losses
    // give 4.
    const int beyond = std::max(losses - level.loseAtt, 0);
    return static_cast<float>((losses - beyond) * level.loseRtba + beyond * level.extraB);
}

float countWinPenalty(int wins, const RtbaConfig::RTBAAdjustmentByEvents& weights) {
    // Seven wins count as five at first5Wins and two at otherWins.
    const int beyond = std::max(wins - LIGHT_WIN_COUNT, 0);
    return static_cast<float>(wins - beyond) * weights.first5Wins + static_cast<float>(beyond) * weights.otherWins;
}

}

RTBA_BonusCounter::RTBA_BonusCounter(int currentLevelId, const LevelRtbaConfig& levelRtbaConfig)
    : rtbaConfig(service<IConfigProvider>().getConfig<RtbaConfig>()),
      levelRtbaConfig(levelRtbaConfig),
      isLevelAllowToStartCountBonuses(currentLevelId >= rtbaConfig->levelToEnableRTBA) {
    // The player is used without a test, so one must be loaded before a counter is made.
    const PlayerPreGameBoosters& boosters = service<IPlayerPersistenceManager>().player()->preGameBoosters;
    bonuses.isLevelStartedWithPreGameBoosters =
        std::ranges::any_of(VALUES<PreGameBoosterTypes>, [&](PreGameBoosterTypes type) { return boosters.isEnabled(type); });
}

bool RTBA_BonusCounter::isCounting() const {
    // The player's setting is read at each call and can change during a level; the level's part
    // was settled at construction.
    return isLevelAllowToStartCountBonuses && GameFieldCommonMethods::getAlgorithmData().rtbaEnable;
}

void RTBA_BonusCounter::countLevelStartDateBonus(const GFF_RTBA_EventsData& events) {
    bonuses.dateBonus = 0;
    if (!isCounting()) return;
    const RtbaConfig::RTBAAdjustmentByEvents& weights = rtbaConfig->rtbaAdjustmentByEvents;
    const auto hours = static_cast<float>(events.differenceBetweenLevelsStart / TICKS_IN_SINGLE_HOUR);
    // A duration of 0 or less turns this bonus off and keeps the division below from failing. An
    // absence of exactly the duration earns nothing yet.
    if (weights.durationOfNotPlaying <= 0 || hours <= weights.durationOfNotPlaying) return;
    // With a duration of 24, a bonus of 2 and a maximum of 5, 48 hours give 4, and 72 hours give 5
    // instead of 6.
    bonuses.dateBonus = std::min(hours / weights.durationOfNotPlaying * weights.notPlayingBonus, weights.maxNotPlayingBonus);
}

void RTBA_BonusCounter::countCellWorthBonuses(const GFF_RTBA_EventsData& events) {
    bonuses.fullBonus = 0;
    if (!isCounting()) return;
    const RtbaConfig::RTBAAdjustmentByEvents& weights = rtbaConfig->rtbaAdjustmentByEvents;
    bonuses.looseBonus = countLooseBonus(events.looseInARow, levelRtbaConfig);
    bonuses.movesBonus = static_cast<float>(events.additionalMovesBuyedOnLevel) * weights.additionalMovePurchase;
    // The date part must have been counted before. The sum is stored already here because a spared
    // player leaves early with it.
    bonuses.fullBonus = bonuses.looseBonus + bonuses.movesBonus + bonuses.dateBonus;

    // Who has bought something is spared for some attempts.
    bonuses.winPenalty = bonuses.boostersPenalty_LogsOnly = 0;
    if (events.isPlayerPurchasing && events.playTriesWithoutPenaltiesAfterBuyForRealMoney > 0) return;

    bonuses.winPenalty = countWinPenalty(events.winsInARow, weights);
    bonuses.boostersAsCoins_LogsOnly = bonuses.isLevelStartedWithPreGameBoosters ? 0 : countPlayerBoostersAsCoins();
    // A level started with boosters brings no booster penalty, and a stock worth exactly the
    // threshold brings none either.
    if (!bonuses.isLevelStartedWithPreGameBoosters &&
        bonuses.boostersAsCoins_LogsOnly > rtbaConfig->rtbaAdjustmentByBoosters.boostersInCoinsThreshold)
        bonuses.boostersPenalty_LogsOnly = rtbaConfig->rtbaAdjustmentByBoosters.boosterPenalty;
    // The total can drop below zero: a bonus of 10 with penalties of 15 gives -5.
    bonuses.fullBonus = bonuses.fullBonus - bonuses.winPenalty - bonuses.boostersPenalty_LogsOnly;
}

float RTBA_BonusCounter::countPlayerBoostersAsCoins() const {
    const PlayerData& player = *service<IPlayerPersistenceManager>().player();
    return valueOfFreeOnes(player.preGameBoosters) + valueOfFreeOnes(player.inGameBoosters);
}

RTBA_Manager::RTBA_Manager(int levelId, const LevelRtbaConfig& levelRtba) : bonusCounter(levelId, levelRtba) {
    bonusCounter.countLevelStartDateBonus(eventsRecorder.data());
}

void RTBA_Manager::countCellWorthBonuses() {
    bonusCounter.countCellWorthBonuses(eventsRecorder.data());
    // Sent after the count, so that listeners get the new figures.
    GFF_DecisionMaker::sendBonusesDataLog(getBonusData());
}
