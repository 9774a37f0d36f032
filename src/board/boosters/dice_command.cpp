/*
 * Plays the sound, then leaves done to the shuffler, whose result is passed on.
 */
#include "board/boosters/dice_command.h"

#include "board/attempt.h"
#include "core/sound_manager.h"

void DiceCommand::execute(Done done) {
    SoundManager::play(SoundKeys::SHUFFLE);
    shuffler.shuffle(
        [done = std::move(done)](bool isSucess) { done({.isSucess = isSucess, .boosterType = InGameBoosterTypes::DICE}); });
}
