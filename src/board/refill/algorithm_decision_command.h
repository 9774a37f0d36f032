// Plans the next new pieces: lets the board fall to rest as if the hit were over, gives each new piece its kind where it
// lands, queues them by column, and puts the board back.
#pragma once

#include "board/engine/command.h"
#include "board/engine/fall_down_calculator.h"
#include "board/engine/fall_down_decision.h"
#include "board/obstacles/ingredients_generator.h"
#include "board/obstacles/refill_makers.h"
#include "board/refill/foreman.h"

class PAlgorithmDecisionProcessCommand : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;

private:
    void copyGameFieldBeforeStart();
    void setEntitiesReadyForAlgorithm();
    void recolorAndRecalculateFallEntities(FallGameFieldVO& fall);
    void setupGameFieldVoAndSaveNewGems(const FallGameFieldVO& fall);
    void returnGameField(const FallGameFieldVO& fall);

    std::unique_ptr<FallDownDecisionComponent> fallDecision;
    std::unique_ptr<FullFallDownCalculatorComponent> fallCalculator;
    std::unique_ptr<GFF_Foreman> fillFieldForeman;
    std::unique_ptr<IceGeneratorComponent> iceCreator;
    std::unique_ptr<CookieCreatorComponent> cookieCreator;
    std::unique_ptr<IngredientsGeneratorComponent> ingredientsCreator;
    std::vector<CellCopy> gamefieldCopy; // one for each cell of the board
};
