// The player's record across attempts and runs of the game: losses and wins in a row, purchases, time away.
#pragma once

#include "engine/ref.h"

#include <cstdint>
#include <optional>

struct GFF_RTBA_EventsData {      // dates and spans in ticks of 100 ns, by the device's own clock
    std::int32_t currLevelId = 0; // of the last attempt
    std::int32_t looseInARow = 0; // on that level
    std::int32_t winsInARow = 0;
    float currLevelCoinsSpent = 0; // on that level
    bool isPlayerPurchasing = false;
    std::int64_t dateOfLastInAppPurchase = 0, dateOfCurrLevelStart = 0;
    std::int64_t differenceBetweenLevelsStart = 0;                  // between the last two attempts
    std::int32_t additionalMovesBuyedOnLevel = 0;                   // in this attempt
    std::int32_t playTriesWithoutPenaltiesAfterBuyForRealMoney = 0; // attempts left; goes on falling below 0
};

class RTBA_EventsRecorder : public Tracked { // one for each attempt; every event is saved at once
public:
    RTBA_EventsRecorder();
    const GFF_RTBA_EventsData& data() const { return record; }

    void onStartLevel(int levelID);
    void onLevelTargetsComplete();
    void onLevelLost();
    void onMovesBuyed(int price);
    void onInGameBoosterBuyed(int price);
    void removeOneMorePlayerTry(); // an attempt is over
    static void onInAppPurchase(); // at any time, in a level or not

private:
    void checkUsing_RTBA_Data();
    void save() const;
    GFF_RTBA_EventsData record;
};
