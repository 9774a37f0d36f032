// Three ways to give new pieces their kinds where they come to rest. What a worker leaves alone gets a colour afterwards
// that completes nothing.
#pragma once

#include "board/refill/algorithm_log.h"
#include "board/refill/color_checker.h"
#include "board/refill/ready_patterns.h"

struct FillPass {
    std::vector<GridPosition> freeCells; // of the new pieces, in random order
    bool isAfterFall = false;            // they stand there without a colour; when the level starts, the cells are empty
    float singleCellWorth = 0;
    std::span<const SwitchPair> lastSwaps;
    GFF_BaseMoveData& moveData;
};

class GFF_BaseWorker : public BaseComponent {
public:
    GFF_BaseWorker(LevelModel& model, GFF_Loger& log) : BaseComponent(model), log(log) {}
    virtual ~GFF_BaseWorker() = default;
    virtual void startWorking(FillPass& pass) = 0;

protected:
    void createGroup(const GFF_CombinationData& group); // gems that have a colour keep it
    // Counts what the board offers and lacks. The moves that it finds hold until the next search.
    const std::vector<Combination>& measureField(FillPass& pass);

    GFF_Loger& log;
    MatchSearcher matchSearcher{*model};
    GFF_FieldDataManager field;
    PossibleCombinationChooseHelper possibleCombinations;
    ReadyCombinationChooseHelper readyBonuses;
};

class GFF_StandartAlgorithmWorker : public GFF_BaseWorker { // prepares moves until the board is worth its budget
public:
    GFF_StandartAlgorithmWorker(LevelModel& model, GFF_Loger& log);
    void startWorking(FillPass& pass) override;

private:
    bool hasWork() const { return field.fieldData.lackOfWorth >= possibleCombinations.smallestCombWorth(); }
    void prepareForNextCombination();
    void addingCombinations(FillPass& pass);
    void addingCombinationWithMaxPossiblePower(FillPass& pass);
    bool addCombination(Cell& start, FillPass& pass);
    GemColors checkCombination(Cell& start, const PossibleCombination& shape, const FillPass& pass);
    enum class Role { SWAP, PATTERN };
    bool isSuitable(const Cell* cell, Role role, bool isAfterFall) const;

    void reserve(const Cell& cell) { reserved[indexOf(cell)] = true; }
    bool isReserved(const Cell& cell) const { return reserved[indexOf(cell)]; }
    int indexOf(const Cell& cell) const { return cell.positionInModel.x * model->levelSize.y + cell.positionInModel.y; }

    GFF_ColorChecker colorChecker{*model};
    std::vector<Cell*> group;   // being tried
    std::vector<char> reserved; // cells of moves that exist or are planned: no other may use them
};

class GFF_FullBudgetAutofillWorker : public GFF_BaseWorker { // lets special pieces enter, never side by side
public:
    using GFF_BaseWorker::GFF_BaseWorker;
    void startWorking(FillPass& pass) override;

private:
    void addingBonuses(const FillPass& pass);
};

class GFF_QuickAutofillWorker : public GFF_BaseWorker { // one line or bomb that explodes as soon as it has landed
public:
    using GFF_BaseWorker::GFF_BaseWorker;
    void startWorking(FillPass& pass) override;

private:
    bool tryToCreateCombination(const Cell& start);
    bool tryPattern(const Cell& start, const ReadyCombination& shape);
};
