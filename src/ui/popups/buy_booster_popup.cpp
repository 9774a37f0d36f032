#include "ui/popups/buy_booster_popup.h"

#include "core/application_constants.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/templates.h"
#include "engine/tween.h"
#include "ui/popups/booster_slots.h"

namespace {

constexpr float FLY_TIME = .45f, SIZE_IN_SLOT = .65f;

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

void BuyBoosterPopup::onBought(const Offer&) {
    for (const StartLevelBooster* slot : object().parent()->findAll<StartLevelBooster>()) {
        if (!slot->isActive() || slot->getBoosterType() != type) continue;
        Object& flying = Object::create("Bought", object().parent());
        flying.add<Rect>().sizeDelta = boosterImage->get<Rect>()->size();
        auto& sprite = flying.add<Sprite>();
        sprite.picture = boosterImage->picture;
        sprite.mode = Sprite::Mode::KEEP_ASPECT;
        flying.setPosition(boosterImage->object().position());
        moveTo(flying, slot->boosterView->object().position(), FLY_TIME).ease(Easing::IN_OUT_SINE);
        scaleTo(flying, SIZE_IN_SLOT, FLY_TIME).ease(Easing::IN_OUT_SINE);
        flying.destroy(FLY_TIME);
    }
}
