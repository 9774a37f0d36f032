#include "board/boosters/dice_command.h"

#include "board/i_level_controller.h"
#include "core/sound_manager.h"

void DiceCommand::execute(Done done) {
    isShuffleSucess = false;
    SoundManager::play(SoundKeys::SHUFFLE);
    isShuffleSucess = shuffler->shuffle([this, done = std::move(done)] {
        done({.isSucess = isShuffleSucess, .boosterType = InGameBoosterTypes::DICE});
    });
}
