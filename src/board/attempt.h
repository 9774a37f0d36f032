// One attempt at a level, as its commands know it: complete before the first of them is made. A retry begins a new one.
#pragma once

#include "board/i_level_controller.h"

class EffectCreationHelper;
class EntityCreatorAndPool;

struct Attempt {
    // These live as long as the scene; a retry empties the board and deals it anew.
    LevelModel& board;
    ILevelHistory& history; // the moves
    EntityCreatorAndPool& pieces;
    EffectCreationHelper& effects;
    ILevelController& level; // how the attempt stands, and what the screen is told

    LevelView& view;
    FlyTargetsView& flights;   // of what has been collected, and of coins
    GFF_DecisionMaker& refill; // what the next new pieces are worth
    CommandRunner& commands;
    ICommandFlowController& flow;

    Component& life;
    Running startRoutine(Routine routine) const { return life.start(std::move(routine)); } // until its end, or the attempt's
};
