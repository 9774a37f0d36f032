/*
 * Sells the booster type given to setup, with count and price from the player's
 * PlayerPreGameBoosters. After a purchase, a copy of the booster's picture flies to the matching
 * slot of a popup beside this one. The type has to be set before the popup is shown, since offer
 * reads it.
 */
#include "ui/popups/buy_booster_popup.h"

#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/templates.h"
#include "engine/tween.h"
#include "ui/popups/booster_slots.h"

namespace {

constexpr float FLY_TIME = .45f, SIZE_IN_SLOT = .65f;

PlayerPreGameBoosters& boosters() { return service<IPlayerPersistenceManager>().player()->preGameBoosters; }

}

void BuyBoosterPopup::describe(Description<BuyBoosterPopup>& d) { d.is<BoosterSalePopup>(); }

BoosterSalePopup::Offer BuyBoosterPopup::offer() const {
    return {rulesOf(type), boosters().getAddAmmountByType(type), boosters().getPriceByType(type)};
}

bool BuyBoosterPopup::tryToBuy() { return boosters().tryToBuy(type); }

void BuyBoosterPopup::onBought(const Offer&) {
    for (const StartLevelBooster* slot : object().parent()->findAll<StartLevelBooster>()) {
        if (!slot->isActive() || slot->getBoosterType() != type) continue;
        // Made below the popup's parent and not below the popup itself, which is closed right
        // after onBought.
        Object& flying = Object::create("Bought", object().parent());
        flying.add<Rect>().sizeDelta = boosterImage->get<Rect>()->size();
        auto& sprite = flying.add<Sprite>();
        sprite.picture = boosterImage->picture;
        sprite.mode = Sprite::Mode::KEEP_ASPECT;
        flying.setPosition(boosterImage->object().position());
        moveTo(flying, slot->boosterView->object().position(), FLY_TIME).ease(Easing::IN_OUT_SINE);
        scaleTo(flying, SIZE_IN_SLOT, FLY_TIME).ease(Easing::IN_OUT_SINE);
        // Lives as long as both tweens: .45 seconds, in which a picture 200 wide shrinks to 130.
        flying.destroy(FLY_TIME);
    }
}
