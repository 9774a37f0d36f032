// Reshuffles a board without a move. The level's panel tells the player and sets the pace.
#pragma once

#include "board/command.h"
#include "board/refill/shuffler.h"

class ShuffleEntitiesCommand final : public Command<CommandTypes::SHUFFLE_ENTITIES>, public Tracked {
public:
    inline static Event<void()> needToShowNoMovesLabel;
    inline static Event<void(bool isSucess)> endReshuffle; // the gems have landed
    inline static Event<void()> reshuffleCancelled;        // the attempt has ended meanwhile

    explicit ShuffleEntitiesCommand(Attempt& attempt);
    void execute(Done done) override;
    void destroy() override;

private:
    void startLogicalReshuffle();
    void onReshuffleAnimationEnded();

    GFF_Shuffler shuffler{attempt};
    Done delayedEndCommand; // while a reshuffle runs
    bool isLogicReshuffleStarted = false, isShuffleSucess = false;
};
