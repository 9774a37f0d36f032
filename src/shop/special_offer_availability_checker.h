#pragma once

#include "board/level_guests.h"
#include "engine/event.h"
#include "shop/offer_rules.h"

// Asks the server which of its offers this player may see.
class SpecialOfferAvailabilityChecker : public ISpecialOfferAvailabilityChecker, public Tracked {
public:
    void check() override;
    bool isChecked() const { return availabilityChecked; }
    bool isAvailable(GameProductType offer) const; // none is while the offers service has one of its own
    int getExpireTime(GameProductType offer) const { return offers.at(placeOf(offer)).answer.expirationTime; } // seconds

    // What the player has seen of an offer in this run, and taken: such a one doesn't come back.
    bool hasBeenShown(GameProductType offer) const { return offers.at(placeOf(offer)).hasBeenShown; }
    void markAsShown(GameProductType offer) { offers.at(placeOf(offer)).hasBeenShown = true; }
    void markAsTaken(GameProductType offer) { offers.at(placeOf(offer)).isTaken = true; }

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
    struct Command;
    void ask(std::size_t offer);
    void onAnswered(std::size_t offer, const std::optional<Answer>& answer);
    void onFailed(std::size_t offer);
    void markAsNotAvailableFrom(std::size_t offer);

    std::array<Offer, TIMED_OFFERS.size()> offers;
    bool availabilityChecked = false;
    int checks = 0; // begun so far
};
