#pragma once

#include "board/level_guests.h"
#include "core/product.h"
#include "engine/event.h"

#include <array>

// Asks the server which of its two offers this player may see: the starter pack, or else the weekly offer.
class SpecialOfferAvailabilityChecker : public ISpecialOfferAvailabilityChecker, public Tracked {
public:
    void check() override;
    bool isChecked() const { return availabilityChecked; }
    bool isAvailable(GameProductType offer) const; // neither is while the offers service has one of its own
    int getExpireTime(GameProductType offer) const { return offers.at(index(offer)).answer.expirationTime; } // seconds

    // What the player has seen of an offer in this run, and taken: such a one doesn't come back.
    bool hasBeenShown(GameProductType offer) const { return offers.at(index(offer)).hasBeenShown; }
    void markAsShown(GameProductType offer) { offers.at(index(offer)).hasBeenShown = true; }
    void markAsTaken(GameProductType offer) { offers.at(index(offer)).isTaken = true; }

private:
    struct Answer {
        bool available = false;
        int expirationTime = 0; // seconds
        template <class J> void json(J& j) { j("available", available), j("expirationTime", expirationTime); }
    };
    struct Offer {
        Answer answer; // the latest one
        bool hasBeenShown = false, isTaken = false;
    };
    template <GameProductType OFFER> struct Command;
    static std::size_t index(GameProductType offer) { return offer == GameProductType::STARTER_PACK ? 0 : 1; }
    template <GameProductType OFFER> void ask();
    void onAnswered(GameProductType offer, const std::optional<Answer>& answer);
    void onFailed(GameProductType offer);

    void markAsNotAvailable(GameProductType offer) { offers.at(index(offer)).answer.available = false; }

    std::array<Offer, 2> offers;
    bool availabilityChecked = false;
};
