/*
 * Shows the service's special offers in the lobby and lets the player buy them.
 * showOffersOfService adds the popup's commands and sets "gameOfWhales", whose context follows the
 * provider's events and puts a GOWOfferContext under "gowOffer" for the offer to show. That one
 * runs the countdown, reads the contents from the configs and gets the price from the shop. When
 * time is up it raises onOfferExpired, which clears offersAvailable, and then hides the popup by
 * command.
 */
#include "shop/gow_offer.h"

#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/server_services.h"
#include "core/session.h"
#include "core/shop_configs.h"
#include "core/time_utils.h"
#include "engine/text.h"
#include "shop/game_of_whales.h"
#include "shop/pack_contents.h"
#include "shop/shop_manager.h"
#include "shop/timed_offer.h"
#include "ui/binding/data_bind_context.h"
#include "ui/lobby/transition_ui.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::string_view GOW_TIMER_KEY = "GOWTimerKey";
constexpr const char* HEADER = "Special Offer!";

void run(std::string_view command) { service<IModel>().getRootContext().runCommmand(command); }

}

// One offer

GOWOfferContext::GOWOfferContext(const SpecialOffer& offer) : offer(offer) {
    startTimer();
    // Rounded up, so a product a hair above a whole number gains one; 1.5 is exact and gives 50.
    percent = static_cast<int>(std::ceil((offer.countFactor - 1) * 100)); // in single precision: 1.2 is 21 more
    header = HEADER;
    showContents();

    price = "";
    set("purchaseOffer", command([] {})); // until the shop knows the pack
    auto& shop = service<ShopManager>();
    // The shop may be ready already or become so later, so both paths are needed.
    if (shop.isShopInitialized()) retriveProductPrice();
    shop.onInitialized.add(this, [this] { showContents(), retriveProductPrice(); }); // with newer documents, too
}

void GOWOfferContext::startTimer() {
    // Measured by the clock of the offers service, by which the offer also ends.
    const int seconds = static_cast<int>(offer.finishedAt - engine().offers.time());
    const auto showTime = [this](int left) { timer = TimeUtils::formatHHMMSS(std::max(0, left)); };
    // Shown at once, so that the text doesn't stay empty until the first tick.
    showTime(seconds);
    const auto countdown = service<ITimerManager>().scheduleTimer(GOW_TIMER_KEY, seconds);
    countdown->onTick.add(this, showTime);
    countdown->onExpire.add(this, [this] {
        onOfferExpired();
        run("hideGOWOfferPopup");
    });
}

void GOWOfferContext::showContents() {
    const auto& configs = service<IConfigProvider>();
    const auto document = configs.getConfig<ShopConfig>();
    const auto pack = std::ranges::find(document->items, offer.product, &ShopItem::storeIndependentId);
    // Stays empty when the product or its reward is missing from the configs; both coin figures
    // then start from nothing.
    RewardItem held;
    if (pack != document->items.end())
        held = configs.getConfig<RewardsConfig>()->getReward(pack->rewardId).value_or(held);
    else
        engine().log.info(concat("[GOWOfferContext] Special offer product : ", offer.product, " is not available in config"));

    // Contents and coins come from the same multiplied reward. With 1000 free and 500 paid coins
    // regularPrice is 1500, and offerPrice is that sum after times.
    const RewardItem offered = times(held, offer.countFactor);
    regularPrice = held.freeCoins + held.paidCoins;
    offerPrice = offered.freeCoins + offered.paidCoins;
    set("extras", besideCoins(offered));
}

void GOWOfferContext::retriveProductPrice() {
    const auto& shop = service<ShopManager>();
    // Leaves price and command as they were: at first an empty text and a command that does
    // nothing. It also guards the dereference of priceOf below.
    if (!shop.isProductIdAvailable(offer.product))
        return engine().log.info(concat("[GOWOfferContext] Special offer product unavailable : ", offer.product));
    price = *shop.priceOf(offer.product);
    set("purchaseOffer", command([context = Ref(this)] {
            // The command can still be run when the context is gone; it then does nothing.
            if (context) context->onPurchaseOffer();
        }));
}

void GOWOfferContext::onPurchaseOffer() {
    if (!service<IConnectionChecker>().hasConnection) return run("showNoInternetConnectionPopup");
    // The factor goes along so that the purchase is made with the one shown. The callback captures
    // nothing, so it doesn't depend on this context still being there.
    service<ShopManager>().InitiatePurchase(offer.product, [] { run("hideGOWOfferPopup"); }, offer.countFactor);
}

// All of them

GameOfWhalesContext::GameOfWhalesContext() {
    // Set first, because specialOfferAppeared reads it.
    offersAvailable = false;
    auto& offers = service<GameOfWhalesOfferProvider>();
    // An offer announced before this context existed raises no event here, so it is asked for.
    if (const auto active = offers.getActiveSpecialOffer()) specialOfferAppeared(*active);
    offers.onSpecialOfferAppeared.add(this, &GameOfWhalesContext::specialOfferAppeared);
    offers.onSpecialOffereDisappeared.add(this, &GameOfWhalesContext::specialOfferDisappeared);
    offers.onFutureSpecialOfferAppeared.add(this, &GameOfWhalesContext::specialOfferAppeared);
}

// Serves running and future offers alike. A future one gets its context only while none is
// available, and leaves offersAvailable false, so the lobby won't open its popup by itself.
void GameOfWhalesContext::specialOfferAppeared(const SpecialOffer& offer) {
    const bool isActive = GameOfWhalesOfferProvider::isActive(offer);
    if (!isActive && offersAvailable) return; // the one that runs can still be taken
    const auto context = std::make_shared<GOWOfferContext>(offer);
    context->onOfferExpired.add(this, [this] { offersAvailable = false; });
    service<IModel>().getRootContext().set("gowOffer", context);
    if (isActive) offersAvailable = true;
}

void GameOfWhalesContext::specialOfferDisappeared(const SpecialOffer&) {
    run("hideGOWOfferPopup");
    offersAvailable = false;
}

// In the lobby

namespace {

Routine showOfferOnce(TransitionUIManager& lobby) { // in a run
    co_await seconds(TIME_UNTIL_OFFERS);
    co_await until([&] { return lobby.isFree(); });
    // Looked up after the waits, during which the offer may have expired.
    const auto offers = service<IModel>().getRootContext().getContext<GameOfWhalesContext>("gameOfWhales");
    const bool isOver = !*offers->offersAvailable; // though another one may run
    // The order counts: hasBeenShown is set only if the offer is still there, so one that ended
    // during the wait doesn't use up the single showing of this run.
    if (isOver || std::exchange(service<GameOfWhalesOfferProvider>().hasBeenShown, true)) co_return;
    lobby.showPopup<GameOfWhalesOfferPopup>();
}

}

void showOffersOfService(TransitionUIManager& lobby) {
    // The countdown and the purchase reach the popup by these names alone.
    lobby.addCommand("showGOWOfferPopup", [&lobby](const std::any&) { lobby.showPopup<GameOfWhalesOfferPopup>(); });
    lobby.addCommand("hideGOWOfferPopup", [&lobby](const std::any&) { lobby.hidePopup<GameOfWhalesOfferPopup>(); });
    // Has to be set before showOfferOnce runs, which finds the context by this name.
    service<IModel>().getRootContext().set("gameOfWhales", std::make_shared<GameOfWhalesContext>());
    if (service<GameOfWhalesOfferProvider>().hasActiveSpecialOffer()) lobby.start(showOfferOnce(lobby));
}
