// One attempt at a level: all that a retry replaces. What outlives it stands in the level controller.
#pragma once

#include "board/command.h"
#include "board/engine/cell_block_controller.h"
#include "board/engine/command_flow_controller.h"
#include "board/refill/decision_maker.h"
#include "board/view/level_view.h"

class ITutorialManager;

class LevelAttempt final : public Component {
public:
    void initialize(ILevelController& levelController);
    void load(); // up to the goals, or straight on into play

    void createLevelView();
    void initFieldFillDecision();
    void onShowTargetsPopupHidden();
    std::vector<Cell*> getTutorialExceptCells() const;

    // At once, with whatever still runs for it. The attempt itself may be running now: it stays until the end of the frame.
    void end();

protected:
    void destroyed() override;

private:
    void generateLevel(const LevelVO* level);
    void onFieldFilled();
    void createFlyTargetView();
    void initTutorialManager();
    ITutorialManager* tutorialManager() const; // none in a scene without one
    void onPreGameBoostersCommandEnded();

    ILevelController* controller = nullptr;
    std::unique_ptr<CommandRunner> commands;
    std::unique_ptr<CommandFlowController> flow;
    std::unique_ptr<LevelView> view;
    std::unique_ptr<CellBlockController> cellLocks;
    std::unique_ptr<GFF_DecisionMaker> decisionMaker;
    Ref<Object> tutorials; // their manager's object
};
