// Runs one refill: sets the budget, chooses the worker, hands on the record.
#pragma once

#include "board/attempt.h"
#include "board/refill/fall_game_field.h"
#include "board/refill/workers.h"

class GFF_Foreman : public BaseComponent {
public:
    explicit GFF_Foreman(Attempt& attempt) : BaseComponent(attempt.board), attempt(attempt) {}
    void fillGameFieldOnLevelCreation();
    void fillGameFieldAfterMatch(const FallGameFieldVO& fall, GFF_DECISION_TYPES decision); // new pieces lie where they landed

private:
    void run(GFF_DECISION_TYPES decision, std::vector<GridPosition> freeCells, bool isAfterFall);

    Attempt& attempt;
    GFF_Loger log;
    GFF_StandartAlgorithmWorker standartWorker{*model, log};
    GFF_QuickAutofillWorker quickAutofillWorker{*model, log};
    GFF_FullBudgetAutofillWorker fullBudgetAutofillWorker{*model, log};
};

std::vector<GridPosition> findFreeCells(const LevelModel& model); // that may get a piece when the level starts, in random order
