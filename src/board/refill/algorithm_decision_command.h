// Plans the next new pieces: lets the board fall to rest as if the hit were over, gives each new piece its kind where it
// lands, queues them by column, and puts the board back.
#pragma once

#include "board/command.h"
#include "board/refill/cascade_foresight.h"
#include "board/refill/fall_down_calculator.h"
#include "board/refill/fall_down_decision.h"
#include "board/refill/foreman.h"
#include "board/refill/ingredients_generator.h"
#include "board/refill/refill_makers.h"

class PAlgorithmDecisionProcessCommand final : public Command<CommandTypes::P_PROCESS_ALGORITHM> {
public:
    using Command::Command;
    void execute(Done done) override;

private:
    void copyGameFieldBeforeStart();
    void setEntitiesReadyForAlgorithm();
    void recolorAndRecalculateFallEntities(FallGameFieldVO& fall);
    void setupGameFieldVoAndSaveNewGems(const FallGameFieldVO& fall);
    void returnGameField(const FallGameFieldVO& fall);

    FallDownDecisionComponent fallDecision{attempt.board};
    FullFallDownCalculatorComponent fallCalculator{attempt.board};
    GFF_Foreman fillFieldForeman{attempt};
    CascadeForesight foresight{attempt.board};
    IceGeneratorComponent iceCreator{attempt.board};
    CookieCreatorComponent cookieCreator{attempt.board};
    IngredientsGeneratorComponent ingredientsCreator{attempt.board};
    std::vector<CellCopy> gamefieldCopy; // one for each cell of the board
};
