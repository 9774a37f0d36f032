/*
 * Asks the server about the timed offers one after another, in the order of TIMED_OFFERS, and
 * stops at the first that is available. check() lowers the checked flag and starts with the first
 * offer; each answer either asks for the next one or ends the round, which raises the flag again.
 * A failed request ends the round too.
 */
#include "shop/special_offer_availability_checker.h"

#include "core/profile_services.h"
#include "net/server_command.h"
#include "shop/game_of_whales.h"

#include <ranges>

struct SpecialOfferAvailabilityChecker::Command {
    struct Response { // counts with any status
        std::optional<Answer> answer;
        template <class J> void json(J& j) {
            j.onlyRead("data", [this](const JsonValue& data) { // a refusal may hold its reason there
                if (data.kind() == JsonKind::RECORD) answer = data.as<Answer>();
            });
        }
    };
    std::string_view name;
    std::string deviceId = service<IDeviceIdentifierProvider>().getDeviceId();
    template <class J> void json(J& j) { j("deviceId", deviceId); }
};

void SpecialOfferAvailabilityChecker::check() {
    availabilityChecked = false;
    ++checks;
    ask(0);
}

void SpecialOfferAvailabilityChecker::ask(std::size_t offer) {
    sendCommand(
        Command{TIMED_OFFERS[offer].command}, *this,
        [this, offer](const Command::Response& reply) { onAnswered(offer, reply.answer); },
        [this, offer, check = checks](const std::string&) {
            if (check == checks) onFailed(offer); // one before it may fail long after it
        });
}

void SpecialOfferAvailabilityChecker::onAnswered(std::size_t offer, const std::optional<Answer>& answer) {
    const int level = service<ILevelProgression>().getCurrentLevel();
    // The level must be past the limit: with availableAfterLevel 5 the answer counts from level 6.
    // Up to there the round ends without keeping the answer or asking for later offers.
    if (TIMED_OFFERS[offer].config(service<IConfigProvider>())->availableAfterLevel < level) {
        const bool isAvailable = answer && answer->available;
        // Clearing all before the new answer is stored keeps at most one offer available.
        if (isAvailable) markAsNotAvailableFrom(0); // whichever another question has found meanwhile
        if (answer) offers[offer].answer = *answer;
        if (!isAvailable && offer + 1 < offers.size()) return ask(offer + 1);
    }
    availabilityChecked = true;
}

void SpecialOfferAvailabilityChecker::onFailed(std::size_t offer) {
    markAsNotAvailableFrom(offer);
    availabilityChecked = true;
}

// A failure at index 1 leaves the answer at 0 as it is; starting from 0 clears all.
void SpecialOfferAvailabilityChecker::markAsNotAvailableFrom(std::size_t offer) {
    for (Offer& one : offers | std::views::drop(offer)) one.answer.available = false;
}

// Having been shown doesn't count here; it only stops the popup from opening by itself.
bool SpecialOfferAvailabilityChecker::isAvailable(GameProductType offer) const {
    const auto& [answer, hasBeenShown, isTaken] = offers.at(placeOf(offer));
    return answer.available && !isTaken && !service<GameOfWhalesOfferProvider>().hasActiveSpecialOffer();
}
