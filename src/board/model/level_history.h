// The moves of a level: how many are left, and what happened in each. It outlives a retry.
#pragma once

#include "board/model/modifier.h"
#include "board/model/switch_history.h"
#include "engine/event.h"
#include "engine/ordered_map.h"

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

class Entity;
struct GFF_BaseMoveData;

struct EventTypes { // names of the values that the level reports to its screen
    static constexpr const char* CHANGE_COUNT_MOVES = "ChangeCountMoves";
    static constexpr const char* CHANGE_LEVEL_NUMBER = "ChangeLevelNumber";
    static constexpr const char* CHANGE_LEVEL_VERSION = "ChangeLevelVersion";
};

struct LevelMoveData {
    bool isWallpaperDamagedOnMove = false;
};

// Which cells differ from what they were when last looked at.
class GamefieldStateHistory {
public:
    void rememberAndCompareFieldState(std::span<Cell* const> allCells);
    std::vector<GridPosition> getListUpdatedCells() const;

private:
    struct CellState {
        bool changed = false, blockedForAction = false;
        bool hasEntity = false, isFalling = false;
        int type = 0, subtype = 0; // an emptied cell remembers its last piece
    };
    std::map<GridPosition, CellState> cellsState;
};

using BottleDropsHistory = OrderedMap<Cell*, std::vector<BottleDrop>>; // drops of broken bottles, still to be placed

class ILevelHistory {
public:
    virtual ~ILevelHistory() = default;

    Event<void(std::string eventType, int value)> onChangeCountOfMoves;
    SwitchHistory switchHistory;
    BottleDropsHistory bottleDropsHistory;
    GamefieldStateHistory gamefieldStateHistory;
    std::vector<Cell*> notPredefinedCells;        // those the level file left free when the board was first filled
    int chestCounter = 0;                         // chests opened by keys and not yet rewarded
    int matchesThreeInRow = 0, matchesInARow = 0; // plain ones and all, since the last swap or booster

    void forgetCells(); // their board is gone

    virtual int countOfMoves() const = 0;     // left
    virtual int currentMoveIndex() const = 0; // -1 before the first move
    virtual void setMovesCount(int movesCount) = 0;
    virtual void addMoreMoves(int moreMoves) = 0;
    virtual void nextMoveStarted() = 0; // spends one and opens its record
    virtual void onWallpaperWasDamaged() = 0;
    virtual const LevelMoveData* getCurrentTurnLevelMoveData() const = 0; // none before the first move

    // What the refill decided, several times in a move.
    virtual void addMoveDataToHistory(std::shared_ptr<const GFF_BaseMoveData> moveData) = 0;
    virtual const GFF_BaseMoveData& getCurrentTurnFieldFillData() const = 0; // the latest; there must be one
};

class LevelHistory final : public ILevelHistory {
public:
    int countOfMoves() const override { return movesLeft; }
    int currentMoveIndex() const override { return moveIndex; }
    void setMovesCount(int movesCount) override;
    void addMoreMoves(int moreMoves) override { setMovesCount(movesLeft + moreMoves); }
    void nextMoveStarted() override;
    void onWallpaperWasDamaged() override;
    const LevelMoveData* getCurrentTurnLevelMoveData() const override { return moveIndex < 0 ? nullptr : &currentMove; }
    void addMoveDataToHistory(std::shared_ptr<const GFF_BaseMoveData> moveData) override { lastRefill = std::move(moveData); }
    const GFF_BaseMoveData& getCurrentTurnFieldFillData() const override;

private:
    int movesLeft = 0, moveIndex = -1;
    LevelMoveData currentMove;
    std::shared_ptr<const GFF_BaseMoveData> lastRefill;
};
