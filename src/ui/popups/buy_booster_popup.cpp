#include "ui/popups/buy_booster_popup.h"

#include "core/application_constants.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/templates.h"

namespace {

constexpr std::array HEADERS{"Rocket", "Bomb", "Gliders", "Rainbow"}; // by PreGameBoosterTypes

PlayerPreGameBoosters& boosters() { return service<IPlayerPersistenceManager>().player()->preGameBoosters; }

}

void BuyBoosterPopup::describe(Description<BuyBoosterPopup>& d) { d.is<BoosterSalePopup>(); }

BoosterSalePopup::Offer BuyBoosterPopup::offer() const {
    const auto index = static_cast<std::size_t>(type);
    return {.picture = ApplicationConstants::PRE_GAME_BOOSTER_IMAGES.at(index),
            .header = HEADERS.at(index),
            .message = "Do you want to buy a booster ?",
            .name = ApplicationConstants::PRE_GAME_BOOSTER_NAMES.at(index),
            .count = boosters().getAddAmmountByType(type),
            .price = boosters().getPriceByType(type)};
}

bool BuyBoosterPopup::tryToBuy() { return boosters().tryToBuy(type); }
