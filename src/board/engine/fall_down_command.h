// One step of the fall: each piece moves by a cell at most, and new ones enter.
#pragma once

#include "board/command.h"
#include "board/engine/fall_down_animator.h"
#include "board/obstacles/ingredients_fall_checker.h"
#include "board/refill/fall_down_calculator.h"
#include "board/refill/fall_down_decision.h"

class PFallDownCommand final : public Command<CommandTypes::P_FALL_DOWN> {
public:
    using Command::Command;
    void execute(Done done) override;

private:
    void markFieldUnstable(const FallGameFieldVO& fall);
    void reparentFallEntities(const FallGameFieldVO& fall);

    FallDownDecisionComponent fallDecision{attempt.board};
    FallDownAnimatorComponent fallAnimator{attempt.board};
    PFallDownCalculatorComponent fallCalculator{attempt.board};
    IngredientsFallCheckerComponent ingredientsChecker{attempt.board};
};
