// Decides what each refill is worth, and keeps the pieces that it has planned until they enter the board.
#pragma once

#include "board/model/level_model.h"
#include "engine/event.h"

#include <deque>
#include <map>
#include <vector>

enum class SessionStatus;
struct GFF_BaseMoveData;

struct GFF_RTBA_BonusData { // help for this player, in per cent
    float fullBonus = 0, dateBonus = 0, looseBonus = 0, movesBonus = 0, winPenalty = 0;
    float boostersPenalty_LogsOnly = 0, boostersAsCoins_LogsOnly = 0;
    bool isLevelStartedWithPreGameBoosters = false;
};

class RTBA_Manager { // the player's record of wins, losses and purchases
public:
    void onLevelTargetsComplete();
    void onLevelLost();
    void removeOneMorePlayerTry();
};

struct GFF_TargetsPerMoveData {
    float currentCellWorthClamped = 0;
};

struct GFF_NewEntityData { // a piece that is still to enter
    EntityTypes type = EntityTypes::GEM;
    int subtype = 0;
    int hp = 0; // a cookie's lives
    bool isIceAdding = false;
    int iceHP = 0;
};

class GFF_DecisionMaker {
public:
    using Plan = std::map<int, std::deque<GFF_NewEntityData>>; // by column, the next to enter first

    GFF_DecisionMaker(int levelId, int levelMoves, const std::map<int, Target>& targets, const LevelRtbaConfig& rtba);

    Event<void()> weHaveNoEntitiesToFall; // a piece enters a column without a plan: plan now

    RTBA_Manager rtba_Manager;
    void onStartLevel();
    void onMovesBuyed(int price);
    void onInGameBoosterBuyed(InGameBoosterTypes type, int price);
    void makeDecisionForMove(SessionStatus currentStatus, const GFF_BaseMoveData& moveData);
    GFF_TargetsPerMoveData getTargetsPerMoveData() const;
    GFF_RTBA_BonusData getLevelAndPlayeRTBAData() const;

    void setFutureFallingGems(Plan plan) { futureFallingGemsColors = std::move(plan); }
    bool isNewFallGemsReady() const { return !futureFallingGemsColors.empty(); }
    void prepareToGetGemAtColumn(int column);
    GFF_NewEntityData getGemFallingAtColumn(int column);

    // For tests and level makers: this piece enters the column in place of the next planned one.
    void replaceNextGem(int column, GFF_NewEntityData entity) { replacements[column].push_back(entity); }

private:
    Plan futureFallingGemsColors, replacements;
};
