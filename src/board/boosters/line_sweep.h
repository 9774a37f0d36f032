// The train drives through a row, the fireworks rise through a column: a wave comes in from the edge of the screen, keeps pace
// with them and strikes each cell once.
#pragma once

#include "board/command.h"
#include "board/matching/wave_damage_dealer.h"
#include "core/sound_keys.h"

struct SweepRules {
    InGameBoosterTypes type;
    bool isRow;         // from the right; a column is swept from below
    float delayPerCell; // seconds
    float speed;        // of what is seen, in units a second
    float flight;       // units that it goes: beyond the other edge, or to where it bursts
    std::string_view effect, burst;
    ScreenSoundKeys sound;
};

class LineSweep : public Tracked {
public:
    using Done = std::function<GivesBoosterResult>;

    LineSweep(Attempt& attempt, const SweepRules& rules);
    ~LineSweep() override;
    void start(Cell& aimed, Done done);

private:
    void launch(Vec3 from, float size) const;
    void onDamageApplied(Cell& target);
    void showRestOfBoard();

    Attempt& attempt;
    const SweepRules& rules;
    WaveDamageDealer waveDamageDealer;
    CellBlockInitiatorInfo blockInitiator;
    bool isUnderWay = false;
};

extern const SweepRules TRAIN_RULES, FIREWORKS_RULES;

template <CommandTypes TYPE, const SweepRules& RULES> class SweepCommand final : public Command<TYPE> {
public:
    using Command<TYPE>::Command;
    void execute(Cell& aimed, typename Command<TYPE>::Done done) override { sweep.start(aimed, std::move(done)); }

private:
    LineSweep sweep{this->attempt, RULES};
};
using TrainCommand = SweepCommand<CommandTypes::USE_TRAIN, TRAIN_RULES>;
using FireworkCommand = SweepCommand<CommandTypes::USE_FIREWORK, FIREWORKS_RULES>;

std::vector<Cell*> sweptCells(const Cell& aimed, bool isRow);
