// One attempt at a level: all that a retry replaces. What outlives it stands in the level controller.
#pragma once

#include "board/command.h"
#include "board/engine/cell_block_controller.h"
#include "board/engine/command_flow_controller.h"
#include "board/refill/decision_maker.h"
#include "board/view/level_view.h"

class ITutorialManager;
class LevelController;

class LevelAttempt final : public Component {
public:
    bool load(LevelController& levelController); // all that an attempt has; false when the level can't be played
    void begin();                                // with the goals, or straight on into play

    void onShowTargetsPopupHidden();
    Attempt& asCommandsKnowIt() const { return play->attempt; }

    // At once, with whatever still runs for it. The attempt itself may be running now: it stays until the end of the frame.
    void end();

protected:
    void destroyed() override;

private:
    void createLevelView();
    FlyTargetsView& createFlyTargetView();
    void initTutorialManager();
    ITutorialManager* tutorialManager() const; // none in a scene without one
    void onPreGameBoostersCommandEnded();

    LevelController* controller = nullptr;
    std::unique_ptr<LevelView> view;
    std::unique_ptr<CellBlockController> cellLocks;
    std::unique_ptr<GFF_DecisionMaker> decisionMaker;
    struct Play { // these know the attempt, and it knows them
        Play(LevelController& level, LevelView& view, FlyTargetsView& flights, GFF_DecisionMaker& refill, Component& life);
        Attempt attempt;
        CommandRunner commands;
        CommandFlowController flow;
    };
    std::unique_ptr<Play> play;
    Ref<Object> tutorials; // their manager's object
};
