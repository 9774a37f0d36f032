#include "shop/game_of_whales.h"

#include "core/application_constants.h"
#include "core/player_data.h"
#include "core/product.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/session.h"
#include "engine/text.h"

#include <algorithm>

namespace {

using Parameters = std::map<std::string, std::int64_t>;

std::string_view getCurrentStore() {
    const std::string& system = engine().device.systemFamily;
    return system == "Android" ? "GooglePlay" : system == "iOS" ? "AppleAppStore" : "";
}

template <class Type, std::size_t N>
void addOwned(Parameters& owned, const std::array<std::string_view, N>& names, const PlayerBaseBoosters<Type>& boosters) {
    for (std::size_t i = 0; i < N; ++i) owned[std::string(names.at(i))] = boosters.getOverallCountByType(static_cast<Type>(i));
}

}

// What it is told

GameOfWhalesManager::GameOfWhalesManager() { engine().offers.initialise(std::string(getCurrentStore())); }

void GameOfWhalesManager::convertingEvent(const Parameters& parameters, std::string_view place) {
    engine().offers.converting(parameters, std::string(place));
}
void GameOfWhalesManager::profileEvent(const Parameters& parameters) { engine().offers.profile(parameters); }

Parameters GameOfWhalesParametersMaker::makeProfileParameters() const {
    const PlayerData& player = *service<IPlayerPersistenceManager>().player();
    Parameters owned{{"coins", player.coins.getCurrency()}, {"level", service<ILevelProgression>().getCurrentLevelId().id}};
    addOwned(owned, ApplicationConstants::PRE_GAME_BOOSTER_NAMES, player.preGameBoosters);
    addOwned(owned, ApplicationConstants::IN_GAME_BOOSTER_NAMES, player.inGameBoosters);
    return owned;
}

Parameters makeConvertingParameters(const ProductData& pack) {
    const RewardItem reward = service<IRewardManager>().getRewardById(pack.rewardId).value_or(RewardItem{});
    Parameters held{{"coins", reward.freeCoins + reward.paidCoins},
                    {"rocket", reward.preLevelBooster1},
                    {"bomb", reward.preLevelBooster2},
                    {"double_glider", reward.preLevelBooster3},
                    {"rainbow", reward.preLevelBooster4},
                    {"hammer", reward.hammer},
                    {"dice", reward.dice},
                    {"firework", reward.firework},
                    {"train", reward.train},
                    {"restore_lives_pack", reward.restoreLives}};
    std::erase_if(held, [](const auto& item) { return item.second <= 0; });
    held[pack.productId] = -1;
    return held;
}

// What it offers

GameOfWhalesOfferProvider::GameOfWhalesOfferProvider() {
    engine().offers.appeared.add(this, [this](const SpecialOffer& offer) {
        const auto known = std::ranges::find(specialOffers, offer.id, &SpecialOffer::id);
        if (known == specialOffers.end())
            specialOffers.push_back(offer);
        else
            *known = offer;
        engine().log.info(concat("[GameOfWhalesOfferProvider] special offer appeared : ", offer.payload));
        onSpecialOfferAppeared(offer);
    });
    engine().offers.disappeared.add(this, [this](const SpecialOffer& offer) {
        engine().log.info(concat("[GameOfWhalesOfferProvider] special offer disappeared : ", offer.payload));
        std::erase_if(specialOffers, [&](const SpecialOffer& known) { return known.id == offer.id; });
        onSpecialOffereDisappeared(offer);
    });
    engine().offers.scheduled.add(this, [this](const SpecialOffer& offer) {
        engine().log.info(concat("[GameOfWhalesOfferProvider] future special offer appeared : ", offer.payload));
        onFutureSpecialOfferAppeared(offer);
    });
}

bool GameOfWhalesOfferProvider::isActive(const SpecialOffer& offer) {
    return engine().offers.isActivated(offer) && !engine().offers.isExpired(offer);
}

std::optional<SpecialOffer> GameOfWhalesOfferProvider::getActiveSpecialOffer() const {
    const auto active = std::ranges::find_if(specialOffers, isActive);
    return active == specialOffers.end() ? std::nullopt : std::optional(*active);
}
