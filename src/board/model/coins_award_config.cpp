#include "board/model/coins_award_config.h"

#include "core/app_services.h"
#include "core/economy_config.h"
#include "core/session.h"

int CoinsAwardConfig::getCoinsForBonus(BonusTypes bonusType) {
    const auto economy = service<IConfigProvider>().getConfig<EconomyConfig>();
    switch (bonusType) {
    case BonusTypes::ROCKET_V:
    case BonusTypes::ROCKET_H: return economy->levelComplete.rocketActivation;
    case BonusTypes::GLIDER: return economy->levelComplete.gliderActivation;
    case BonusTypes::BOMB: return economy->levelComplete.bombActivation;
    case BonusTypes::RAINBOW: return economy->levelComplete.rainbowActivation;
    default: return 0;
    }
}
