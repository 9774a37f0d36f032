// The service that watches what players own and do, and then offers one of the shop's packs with more in it.
#pragma once

#include "board/level_guests.h"
#include "core/server_services.h"
#include "engine/ref.h"
#include "engine/services.h"

class ILevelProgression;
class IPlayerPersistenceManager;
struct ProductData;

class GameOfWhalesManager : public IGameOfWhalesManager { // tells it
public:
    GameOfWhalesManager();
    void convertingEvent(const std::map<std::string, std::int64_t>& parameters, std::string_view place) override;
    void profileEvent(const std::map<std::string, std::int64_t>& parameters) override;
};

class GameOfWhalesParametersMaker : public IGameOfWhalesParametersMaker {
public:
    std::map<std::string, std::int64_t> makeProfileParameters() const override; // what the player owns now
};
std::map<std::string, std::int64_t> makeConvertingParameters(const ProductData& pack); // what it holds, without any offer

class GameOfWhalesOfferProvider : public Tracked { // hears of its offers
public:
    GameOfWhalesOfferProvider();
    Event<void(const SpecialOffer&)> onSpecialOfferAppeared, onSpecialOffereDisappeared, onFutureSpecialOfferAppeared;
    std::optional<SpecialOffer> getActiveSpecialOffer() const; // the first announced that runs
    bool hasActiveSpecialOffer() const { return getActiveSpecialOffer().has_value(); }
    static bool isActive(const SpecialOffer& offer);
    bool hasBeenShown = false; // in this run, by itself

private:
    std::vector<SpecialOffer> specialOffers; // announced, and not yet withdrawn
};
