// Reshuffles a board without a move. The level's panel tells the player and sets the pace. Completes with whether there is
// something to do now.
#pragma once

#include "board/engine/command.h"
#include "board/refill/shuffler.h"

class ShuffleEntitiesCommand : public BaseCommand, public Tracked {
public:
    inline static Event<void()> needToShowNoMovesLabel;
    inline static Event<void(bool isSucess)> endReshuffle; // the gems have landed
    inline static Event<void()> reshuffleCancelled;        // the attempt has ended meanwhile

    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;
    void destroy() override;

private:
    void startLogicalReshuffle();
    void onReshuffleAnimationEnded();

    std::unique_ptr<GFF_Shuffler> shuffler;
    Success delayedEndCommand; // while a reshuffle runs
    bool isLogicReshuffleStarted = false, isShuffleSucess = false;
};
