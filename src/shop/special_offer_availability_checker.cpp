#include "shop/special_offer_availability_checker.h"

#include "core/app_services.h"
#include "core/profile_services.h"
#include "core/shop_configs.h"
#include "net/server_command.h"
#include "shop/game_of_whales.h"

namespace {

using enum GameProductType;

bool isStarterPackDue() {
    const int level = service<ILevelProgression>().getCurrentLevelId().id;
    return service<IConfigProvider>().getConfig<StarterPackConfig>()->availableAfterLevel < level;
}

}

template <GameProductType OFFER> struct SpecialOfferAvailabilityChecker::Command {
    static constexpr std::string_view name = OFFER == STARTER_PACK ? "getStarterPack" : "getWeeklyOffer";
    struct Response { // counts with any status
        std::optional<Answer> answer;
        template <class J> void json(J& j) { j("data", answer); }
    };
    std::string deviceId = service<IDeviceIdentifierProvider>().getDeviceId();
    template <class J> void json(J& j) { j("deviceId", deviceId); }
};

void SpecialOfferAvailabilityChecker::check() {
    availabilityChecked = false;
    ask<STARTER_PACK>();
}

template <GameProductType OFFER> void SpecialOfferAvailabilityChecker::ask() {
    using Question = Command<OFFER>;
    sendCommand(
        Question{}, *this, [this](const typename Question::Response& reply) { onAnswered(OFFER, reply.answer); },
        [this](const std::string&) { onFailed(OFFER); });
}

void SpecialOfferAvailabilityChecker::onAnswered(GameProductType offer, const std::optional<Answer>& answer) {
    const bool isStarterPack = offer == STARTER_PACK;
    if (answer && (!isStarterPack || isStarterPackDue())) {
        offers.at(index(offer)).answer = *answer;
        if (isStarterPack && !answer->available) return ask<WEEKLY_OFFER>();
        if (isStarterPack) markAsNotAvailable(WEEKLY_OFFER);
    }
    availabilityChecked = true;
}

void SpecialOfferAvailabilityChecker::onFailed(GameProductType offer) {
    if (offer == STARTER_PACK) markAsNotAvailable(STARTER_PACK);
    markAsNotAvailable(WEEKLY_OFFER);
    availabilityChecked = true;
}

bool SpecialOfferAvailabilityChecker::isAvailable(GameProductType offer) const {
    const auto& [answer, hasBeenShown, isTaken] = offers.at(index(offer));
    return answer.available && !isTaken && !service<GameOfWhalesOfferProvider>().hasActiveSpecialOffer();
}
