// Help that follows the player's record: more after losses and time away, less after wins.
#pragma once

#include "board/model/level_rtba_config.h"
#include "board/refill/balancing_history.h"
#include "core/types.h"

#include <memory>

struct RtbaConfig;

struct GFF_RTBA_BonusData { // in per cent of what new pieces are worth
    float fullBonus = 0;    // all together
    float dateBonus = 0, looseBonus = 0, movesBonus = 0, winPenalty = 0;
    float boostersPenalty_LogsOnly = 0, boostersAsCoins_LogsOnly = 0; // the penalty counts like the others
    bool isLevelStartedWithPreGameBoosters = false;
};

class RTBA_BonusCounter {
public:
    RTBA_BonusCounter(int currentLevelId, const LevelRtbaConfig& levelRtbaConfig);
    void countLevelStartDateBonus(const GFF_RTBA_EventsData& events); // once an attempt
    void countCellWorthBonuses(const GFF_RTBA_EventsData& events);
    const GFF_RTBA_BonusData& bonusesData() const { return bonuses; }

private:
    bool isCounting() const;
    float countPlayerBoostersAsCoins() const;

    std::shared_ptr<const RtbaConfig> rtbaConfig;
    LevelRtbaConfig levelRtbaConfig;
    bool isLevelAllowToStartCountBonuses;
    GFF_RTBA_BonusData bonuses;
};

class RTBA_Manager { // of one attempt
public:
    RTBA_Manager(int levelId, const LevelRtbaConfig& levelRtba);

    void countCellWorthBonuses(); // before each refill
    const GFF_RTBA_BonusData& getBonusData() const { return bonusCounter.bonusesData(); }

    void onLevelTargetsComplete() { eventsRecorder.onLevelTargetsComplete(); }
    void onLevelLost() { eventsRecorder.onLevelLost(); }
    void removeOneMorePlayerTry() { eventsRecorder.removeOneMorePlayerTry(); } // the attempt has ended without a win
    static void onInAppPurchase() { RTBA_EventsRecorder::onInAppPurchase(); }

    RTBA_EventsRecorder eventsRecorder;

private:
    RTBA_BonusCounter bonusCounter;
};
