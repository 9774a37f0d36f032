// Runs one refill: sets the budget, chooses the worker, hands on the record.
#pragma once

#include "board/refill/fall_game_field.h"
#include "board/refill/workers.h"

class GFF_Foreman : public BaseComponent {
public:
    void initialize(ILevelController* levelController) override;
    void fillGameFieldOnLevelCreation();
    void fillGameFieldAfterMatch(const FallGameFieldVO& fall, GFF_DECISION_TYPES decision); // new pieces lie where they landed

private:
    void run(GFF_DECISION_TYPES decision, std::vector<GridPosition> freeCells, bool isAfterFall);

    GFF_Loger log;
    GFF_StandartAlgorithmWorker standartWorker{log};
    GFF_QuickAutofillWorker quickAutofillWorker{log};
    GFF_FullBudgetAutofillWorker fullBudgetAutofillWorker{log};
};

std::vector<GridPosition> findFreeCells(const LevelModel& model); // that may get a piece when the level starts, in random order
