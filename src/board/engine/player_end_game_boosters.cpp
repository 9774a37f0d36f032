/*
 * Turns an offer from the economy config into a flat list with one element for each piece, in the
 * order gliders, rainbows, bombs, rockets.
 */
#include "board/engine/player_end_game_boosters.h"

#include "core/config_provider.h"
#include "core/economy_config.h"
#include "core/session.h"
#include "engine/services.h"

std::vector<BonusTypes> PlayerEndGameBoosters::getEndGameBonuses(int offerNumber) {
    const auto offer =
        service<IConfigProvider>().getConfig<EconomyConfig>()->getEndLevelBooster(static_cast<EndGameBoosterTypes>(offerNumber));
    std::vector<BonusTypes> bonuses;
    const auto add = [&](int count, BonusTypes type) {
        // A negative count would turn into a huge std::size_t, so it is raised to 0 and adds
        // nothing.
        bonuses.insert(bonuses.end(), static_cast<std::size_t>(std::max(count, 0)), type);
    };
    add(offer.glider, BonusTypes::GLIDER);
    add(offer.rainbow, BonusTypes::RAINBOW);
    add(offer.bomb, BonusTypes::BOMB);
    // The direction is drawn anew for each rocket, so one offer can mix both kinds.
    for (int i = 0; i < offer.rocket; ++i) add(1, engine().random.whole(0, 2) == 0 ? BonusTypes::ROCKET_H : BonusTypes::ROCKET_V);
    if (bonuses.empty()) bonuses.push_back(BonusTypes::NONE);
    return bonuses;
}
