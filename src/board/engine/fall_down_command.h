// One step of the fall: each piece moves by a cell at most, and new ones enter.
#pragma once

#include "board/engine/command.h"
#include "board/engine/fall_down_animator.h"
#include "board/engine/fall_down_calculator.h"
#include "board/engine/fall_down_decision.h"
#include "board/obstacles/ingredients_fall_checker.h"

class PFallDownCommand : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;

private:
    void markFieldUnstable(const FallGameFieldVO& fall);
    void reparentFallEntities(const FallGameFieldVO& fall);

    std::unique_ptr<FallDownDecisionComponent> fallDecision;
    std::unique_ptr<FallDownAnimatorComponent> fallAnimator;
    std::unique_ptr<PFallDownCalculatorComponent> fallCalculator;
    std::unique_ptr<IngredientsFallCheckerComponent> ingredientsChecker;
};
