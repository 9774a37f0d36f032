// The packs that the server lends to the player for a while, a row for each. It is asked for one after the other, and the first
// that it has is the only one.
#pragma once

#include "core/app_services.h"
#include "core/product.h"
#include "core/shop_configs.h"

#include <algorithm>

struct OfferRules {
    GameProductType type;
    std::string_view document, command, timer;
    std::shared_ptr<const OfferConfig> config(const IConfigProvider& configs) const {
        return std::dynamic_pointer_cast<const OfferConfig>(configs.getConfig(document));
    }
};

inline constexpr std::array TIMED_OFFERS{
    OfferRules{GameProductType::STARTER_PACK, StarterPackConfig::NAME, "getStarterPack", "StarterPackTimer"},
    OfferRules{GameProductType::WEEKLY_OFFER, WeeklyOfferConfig::NAME, "getWeeklyOffer", "WeeklyOfferTimer"}};

constexpr std::size_t placeOf(GameProductType offer) {
    return static_cast<std::size_t>(std::ranges::find(TIMED_OFFERS, offer, &OfferRules::type) - TIMED_OFFERS.begin());
}
