#include "ui/level/buy_in_game_booster_popup.h"

#include "board/i_level_controller.h"
#include "core/application_constants.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/templates.h"

namespace {

struct Words {
    std::string_view header, message;
};
constexpr std::array WORDS{Words{"Mitten", "Mitten damages one game field Cell without using a move"},
                           Words{"Dices", "Dices swaps every free Pieces without using a move"},
                           Words{"Train", "Train damages one Row at game field without using a move"},
                           Words{"Firework", "Firework damages one Column at game field without using a move"}};

PlayerInGameBoosters& boosters() { return service<IPlayerPersistenceManager>().player()->inGameBoosters; }

}

void BuyInGameBoosterPopup::describe(Description<BuyInGameBoosterPopup>& d) { d.is<BoosterSalePopup>(); }

BoosterSalePopup::Offer BuyInGameBoosterPopup::offer() const {
    const auto index = static_cast<std::size_t>(current_Type);
    return {.picture = ApplicationConstants::IN_GAME_BOOSTER_IMAGES.at(index),
            .header = WORDS.at(index).header,
            .message = WORDS.at(index).message,
            .name = ApplicationConstants::IN_GAME_BOOSTER_NAMES.at(index),
            .count = boosters().getAddAmmountByType(current_Type),
            .price = boosters().getPriceByType(current_Type)};
}

bool BuyInGameBoosterPopup::tryToBuy() { return boosters().tryToBuy(current_Type); }

void BuyInGameBoosterPopup::onBought(const Offer& bought) { service<ILevelController>().onInGameBoosterBuyed(bought.price); }
