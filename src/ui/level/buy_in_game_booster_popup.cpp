/*
 * Sells one type of in-game booster. The static current_Type has to be set before the popup opens:
 * the offer's rules, amount and price and the purchase itself all go by it, and the level is then
 * told the price paid.
 */
#include "ui/level/buy_in_game_booster_popup.h"

#include "board/i_level_controller.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/templates.h"

namespace {

PlayerInGameBoosters& boosters() { return service<IPlayerPersistenceManager>().player()->inGameBoosters; }

}

void BuyInGameBoosterPopup::describe(Description<BuyInGameBoosterPopup>& d) { d.is<BoosterSalePopup>(); }

BoosterSalePopup::Offer BuyInGameBoosterPopup::offer() const {
    return {rulesOf(current_Type), boosters().getAddAmmountByType(current_Type), boosters().getPriceByType(current_Type)};
}

bool BuyInGameBoosterPopup::tryToBuy() { return boosters().tryToBuy(current_Type); }

void BuyInGameBoosterPopup::onBought(const Offer& bought) { service<ILevelController>().onInGameBoosterBuyed(bought.price); }
