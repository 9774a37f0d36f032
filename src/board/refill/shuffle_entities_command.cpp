#include "board/refill/shuffle_entities_command.h"

#include "board/refill/reshuffle_panel.h"
#include "core/sound_manager.h"

ShuffleEntitiesCommand::ShuffleEntitiesCommand(Attempt& attempt) : Command(attempt) {
    ReshufflePanel::needToStartLogicReshuffle.add(this, &ShuffleEntitiesCommand::startLogicalReshuffle);
    ReshufflePanel::reshuffleAnimationEnded.add(this, &ShuffleEntitiesCommand::onReshuffleAnimationEnded);
}

void ShuffleEntitiesCommand::execute(Done done) {
    delayedEndCommand = std::move(done);
    isLogicReshuffleStarted = isShuffleSucess = false;
    for (Cell* cell : attempt.board.getAllCells()) blockCell(*cell, shuffler.blockInitiator, BlockPurpose::ALL);
    needToShowNoMovesLabel();
}

void ShuffleEntitiesCommand::startLogicalReshuffle() {
    if (!delayedEndCommand || std::exchange(isLogicReshuffleStarted, true)) return;
    SoundManager::play(SoundKeys::SHUFFLE);
    shuffler.shuffle([this](bool isSucess) {
        isShuffleSucess = isSucess;
        endReshuffle(isSucess);
    });
}

void ShuffleEntitiesCommand::onReshuffleAnimationEnded() {
    if (!delayedEndCommand) return;
    for (Cell* cell : attempt.board.getAllCells()) unblockCell(*cell, shuffler.blockInitiator, BlockPurpose::ALL);
    std::exchange(delayedEndCommand, {})(isShuffleSucess);
}

void ShuffleEntitiesCommand::destroy() {
    if (std::exchange(delayedEndCommand, {})) reshuffleCancelled();
}
