/*
 * Drives the popup and the icon of a timed offer. The icon is the clock: at each update it works
 * out the seconds left from the availability check and a named timer, may open the popup by
 * itself, writes the time into both and closes the popup when nothing is left. The popup fills
 * itself from the offer's config and buys through the shop manager, which marks the offer as
 * taken; that brings the seconds to 0 at the next update.
 */
#include "shop/timed_offer.h"

#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/session.h"
#include "core/time_utils.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "shop/pack_contents.h"
#include "shop/shop_manager.h"
#include "shop/special_offer_availability_checker.h"
#include "ui/lobby/transition_ui.h"

#include <cmath>

namespace {

constexpr const char* UNKNOWN_PRICE = "unknown";

std::string price(const std::string& productId) {
    const std::string* known = service<ShopManager>().priceOf(productId);
    return known ? *known : UNKNOWN_PRICE;
}

std::shared_ptr<const OfferConfig> configOf(GameProductType offer) {
    return TIMED_OFFERS.at(placeOf(offer)).config(service<IConfigProvider>());
}

}

// How a pack looks

void SpecialOfferElement::describe(Description<SpecialOfferElement>& d) {
    d.fields<&SpecialOfferElement::currentPriceTextfield, &SpecialOfferElement::regularPriceTextfield>();
}

void SpecialOfferElement::setPrices(std::string currentPrice, std::string regularPrice) {
    currentPriceTextfield->text = std::move(currentPrice);
    regularPriceTextfield->text = std::move(regularPrice);
}

void SpecialOfferElementsProvider::describe(Description<SpecialOfferElementsProvider>& d) {
    d.fields<&SpecialOfferElementsProvider::specialOfferElements>();
}

// The first element made is kept: while it exists, later calls return it whatever id they pass.
// Ids count from 1, so id 1 takes index 0; with three elements, 0 and 4 are logged and give null.
SpecialOfferElement* SpecialOfferElementsProvider::getElement(int id) {
    if (shown) return shown.get();
    if (id < 1 || id > std::ssize(specialOfferElements)) {
        engine().log.error(concat("[SpecialOfferElementsProvider] there is no element ", id));
        return nullptr;
    }
    shown = instantiate(specialOfferElements[static_cast<std::size_t>(id - 1)], &object())->get<SpecialOfferElement>();
    return shown.get();
}

// The popup

void TimedOfferPopup::describe(Description<TimedOfferPopup>& d) {
    using P = TimedOfferPopup;
    d.is<BasePopup>().fields<&P::text, &P::timeLeft, &P::contents, &P::looks>().operations<&P::buy>();
}

void TimedOfferPopup::setContentData() {
    const auto config = configOf(offer());
    text->text = config->header;
    if (SpecialOfferElement* element = looks->getElement(config->iconId))
        element->setPrices(price(config->productId()), price(config->regularProductId()));
    // A reward that isn't known is shown as a default RewardItem, so the contents are bound in
    // either case.
    const auto reward = service<IRewardManager>().getRewardById(config->rewardId);
    contents->Bind(*packContents(reward.value_or(RewardItem{})), contents->key);
    showFakeWalletBar(*this);
}

void TimedOfferPopup::buy() {
    // A press that arrives when the popup isn't open must not start a payment.
    if (!isOpen()) return;
    service<ShopManager>().InitiatePurchase(configOf(offer())->productId());
}

// The icon

void TimedOfferIcon::describe(Description<TimedOfferIcon>& d) {
    d.fields<&TimedOfferIcon::icon, &TimedOfferIcon::timeLeft, &TimedOfferIcon::popup>().operations<&TimedOfferIcon::showPopup>();
}

// Set anew each time the icon is enabled, so the wait starts over.
void TimedOfferIcon::enabled() { opensAt = engine().clock.time + TIME_UNTIL_OFFERS; }

// Gives 0 for whatever keeps the offer from being seen, such as an unfinished login or check, so
// update() needs to look at one number only.
int TimedOfferIcon::secondsLeft() const {
    if (!popup || !GameSession::Instance()->isAuthProcessComplete()) return 0;
    const auto& checker = service<SpecialOfferAvailabilityChecker>();
    if (!checker.isChecked() || !checker.isAvailable(popup->offer())) return 0;
    // The first answer of a run decides how long it lasts.
    auto& timers = service<ITimerManager>();
    const std::string_view key = TIMED_OFFERS.at(placeOf(popup->offer())).timer;
    auto timer = timers.getTimer(key);
    if (!timer) timer = timers.scheduleTimer(key, checker.getExpireTime(popup->offer()));
    // Rounded up, so 0.2 seconds still count as 1; a timer past its end gives 0, not a negative
    // number.
    return std::max(0, static_cast<int>(std::ceil(timer->value())));
}

bool TimedOfferIcon::opensByItself() const {
    if (service<SpecialOfferAvailabilityChecker>().hasBeenShown(popup->offer())) return false;
    const auto* lobby = scene::first<TransitionUIManager>();
    return engine().clock.time >= opensAt && service<ShopManager>().isShopInitialized() && lobby && lobby->isFree();
}

void TimedOfferIcon::update(float) {
    const int left = secondsLeft();
    // Asked before the early return below, as the wait, the shop's prices and a free lobby can
    // come about without the seconds changing.
    if (left > 0 && opensByItself()) showPopup();
    if (left == std::exchange(shownSeconds, left)) return;

    icon->setActive(left > 0);
    timeLeft->text = popup->timeLeft->text = TimeUtils::formatHMMSS(left);
    if (left == 0) popup->onCloseClicked();
}

void TimedOfferIcon::showPopup() {
    const TimedOfferPopup& shown = *popup;
    // A press on the icon comes through here as well, so an offer that the player has opened no
    // longer opens by itself in this run.
    service<SpecialOfferAvailabilityChecker>().markAsShown(shown.offer());
    // typeid on the reference gives the class of the object itself, so this one icon class can
    // open whichever offer's popup it holds.
    scene::first<SimplePopupManager>()->showPopup(componentClass(typeid(shown))->type);
}
