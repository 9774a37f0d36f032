/*
 * Reports to the engine's offers service what the player owns and converts, and keeps the special
 * offers that the service announces. The manager names the store to the service when it is
 * constructed, then passes on maps of names and amounts, such as those made here from the player's
 * data or from a pack. The provider listens to the service and brings its list up to date before
 * it raises its own events, so a listener that asks for the active offer sees the new state.
 */
#include "shop/game_of_whales.h"

#include "core/booster_rules.h"
#include "core/player_data.h"
#include "core/product.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/text.h"

#include <algorithm>

namespace {

using Parameters = std::map<std::string, std::int64_t>;

// On a system other than these two the service is initialised with an empty store name.
std::string_view getCurrentStore() {
    const std::string& system = engine().device.systemFamily;
    return system == "Android" ? "GooglePlay" : system == "iOS" ? "AppleAppStore" : "";
}

template <class Type> void addOwned(Parameters& owned, const PlayerBaseBoosters<Type>& boosters) {
    for (const Type type : VALUES<Type>) owned[std::string(rulesOf(type).name)] = boosters.getOverallCountByType(type);
}
template <class Type> void addHeld(Parameters& held, const RewardItem& reward) {
    // Each booster's rules hold a pointer to its member of RewardItem, so the amount is read
    // without a case for each type.
    for (const Type type : VALUES<Type>) held[std::string(rulesOf(type).name)] = reward.*rulesOf(type).gift;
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
    Parameters owned{{"coins", player.coins.getCurrency()}, {"level", service<ILevelProgression>().getCurrentLevel()}};
    addOwned(owned, player.preGameBoosters);
    addOwned(owned, player.inGameBoosters);
    return owned;
}

Parameters makeConvertingParameters(const ProductData& pack) {
    // A reward that can't be found counts as an empty one; the result is then just the pack's own
    // entry.
    const RewardItem reward = service<IRewardManager>().getRewardById(pack.rewardId).value_or(RewardItem{});
    Parameters held{{"coins", reward.freeCoins + reward.paidCoins}, {"restore_lives_pack", reward.restoreLives}};
    addHeld<PreGameBoosterTypes>(held, reward), addHeld<InGameBoosterTypes>(held, reward);
    // Must come before the pack's entry, whose -1 would be erased too. A pack of 500 coins and
    // nothing else ends as coins 500 and its product id -1.
    std::erase_if(held, [](const auto& item) { return item.second <= 0; });
    held[pack.productId] = -1;
    return held;
}

// What it offers

GameOfWhalesOfferProvider::GameOfWhalesOfferProvider() {
    engine().offers.appeared.add(this, [this](const SpecialOffer& offer) {
        // An offer announced again is replaced where it stands. Its place matters, since
        // getActiveSpecialOffer takes the first that runs.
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
    // Scheduled offers are passed on but not kept, so they can't become the active one before the
    // service reports them as appeared.
    engine().offers.scheduled.add(this, [this](const SpecialOffer& offer) {
        engine().log.info(concat("[GameOfWhalesOfferProvider] future special offer appeared : ", offer.payload));
        onFutureSpecialOfferAppeared(offer);
    });
}

// Asked anew each time, because an offer in the list may have expired before the service withdraws
// it.
bool GameOfWhalesOfferProvider::isActive(const SpecialOffer& offer) {
    return engine().offers.isActivated(offer) && !engine().offers.isExpired(offer);
}

std::optional<SpecialOffer> GameOfWhalesOfferProvider::getActiveSpecialOffer() const {
    const auto active = std::ranges::find_if(specialOffers, isActive);
    // Hands out a copy, which stays valid when the list changes.
    return active == specialOffers.end() ? std::nullopt : std::optional(*active);
}
