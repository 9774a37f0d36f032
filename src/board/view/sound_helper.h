// What is heard of the board: each of its events by the sound that belongs to it.
#pragma once

#include "board/model/types.h"
#include "engine/routine.h"

class Cell;

namespace SoundHelper {
void playMachSound(int matchesInRow); // plain matches since the last swap, this one included: each sounds higher
void playPop(int number);             // six, each higher than the last, and again
Routine playArrival(float time);      // of a special piece, so many seconds from now: its chime comes then
void playSelectSound(const Cell& cell);
void playExplosionSound(EntityExplosionTypes type);
void playDestroySound(CellModifierTypes type);
void playDestroySound(EntityModifierTypes type);
void playRemoveHPSound(CellModifierTypes type); // it was hit and stays
void playDestroyEntitySound(EntityTypes type);
}
