// Decides what each refill is worth, and keeps the pieces that it has planned until they enter the board.
#pragma once

#include "board/model/level_model.h"
#include "board/refill/balancing.h"
#include "board/refill/move_data.h"

#include <deque>

enum class SessionStatus;

struct GFF_TargetsPerMoveData { // how the goals keep up with the moves; shares are of what the attempt began with
    float fullTargets = 0, fullMoves = 0;
    float currentTargetsAccomplish = 0, currentMovesAccomplish = 0;
    float desiredTargetAccomplishValue = 0;
    float currentCellWorthInitial = 0; // worth of a single cell that the pace asks for
    float currentCellWorthClamped = 0; // and the one that new pieces get
};

struct GFF_NewEntityData { // a piece that is still to enter
    EntityTypes type = EntityTypes::GEM;
    int subtype = 0;
    int hp = 0; // a cookie's lives
    bool isIceAdding = false;
    int iceHP = 0;
};

class GFF_DecisionMaker { // of one attempt
public:
    using Plan = std::map<int, std::deque<GFF_NewEntityData>>; // by column, the next to enter first

    GFF_DecisionMaker(int levelId, int levelMoves, const std::map<int, Target>& targets, const LevelRtbaConfig& rtba);

    // For the developers' panels and the log
    inline static Event<void(const GFF_TargetsPerMoveData&)> newTurnDataReady;
    inline static Event<void(const GFF_RTBA_EventsData&)> rtbaEventsDataChanged;
    inline static Event<void(float minWorth, float maxWorth, float lowerBound, float upperBound)> sendRealMaxValueDataLog;
    inline static Event<void(const GFF_RTBA_BonusData&)> sendBonusesDataLog;

    // The player's record
    RTBA_Manager rtba_Manager;
    void onStartLevel();
    void onMovesBuyed(int price);
    void onInGameBoosterBuyed(int price);
    const GFF_RTBA_EventsData& getLevelAndPlayerData() const { return rtba_Manager.eventsRecorder.data(); }
    const GFF_RTBA_BonusData& getLevelAndPlayeRTBAData() const { return rtba_Manager.getBonusData(); }

    // The next refill
    void countMovesAndTargetsResults(int movesCount, const std::map<int, Target>& targets);
    const GFF_TargetsPerMoveData& getTargetsPerMoveData() const { return targetsPerMove; }
    void makeDecisionForMove(SessionStatus currentStatus, const GFF_BaseMoveData& moveData); // from the record of the last one
    GFF_DECISION_TYPES getDecisionForMove() const { return currentDecision; }

    // The plan
    Event<void()> weHaveNoEntitiesToFall; // a piece enters a column without a plan: plan now
    void setFutureFallingGems(Plan plan) { futureFallingGemsColors = std::move(plan); }
    void prepareToGetGemAtColumn(int column);
    GFF_NewEntityData getGemFallingAtColumn(int column);

    // For tests and level makers: this piece enters the column in place of the next planned one.
    void replaceNextGem(int column, GFF_NewEntityData entity) { replacements[column].push_back(entity); }

private:
    int levelId;
    GFF_TargetsPerMoveData targetsPerMove;
    GFF_DECISION_TYPES currentDecision = GFF_DECISION_TYPES::STANDART;
    float percentsToStartAutofill; // as they were when the attempt began
    Plan futureFallingGemsColors, replacements;
};
