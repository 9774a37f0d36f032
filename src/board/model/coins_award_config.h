// Coins for what fires after a level has been won.
#pragma once

#include "board/model/types.h"

namespace CoinsAwardConfig {
int getCoinsForBonus(BonusTypes bonusType); // plain matches earn none
}
