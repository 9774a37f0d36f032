/*
 * Keeps the catalogue priced and carries a purchase from request to reward. The store's listings
 * are copied into the products and listeners are told. A purchase is first checked, then paid
 * through the store, whose answer runs the rest: apply the reward, save, send the tracking events,
 * show the message, mark an offer as taken and report. The store may answer at once or much later,
 * so the callback works on its own copies of the pack and its listing.
 */
#include "shop/shop_manager.h"

#include "board/refill/balancing.h"
#include "core/app_services.h"
#include "core/application_constants.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/server_services.h"
#include "core/session.h"
#include "core/time_utils.h"
#include "engine/services.h"
#include "shop/game_of_whales.h"
#include "shop/pack_contents.h"
#include "shop/special_offer_availability_checker.h"
#include "ui/popups/small_popups.h"
#include "ui/wallet/top_wallet_panel.h"

namespace {
constexpr std::string_view NO_CONNECTION = "No internet connection available", UNAVAILABLE = "Purchase is unavailable.";

// Needs the message popup to be open already, so it is called after showErrorPopup; without one it
// does nothing. The coins start from the first child of the contents, so showContents has to come
// before that lookup.
void showWhatCame(const RewardItem& reward) { // in the message, from where its coins go to the wallet
    auto* message = scene::first<ErrorPopup>();
    if (!message) return;
    message->showContents(*packContents(reward));
    const auto& things = message->contents->object().children(); // coins are the first of them
    if (auto* wallet = scene::first<TopWalletPanel>(); wallet && !things.empty())
        wallet->letCoinsFlyIn(things.front()->position(), reward.freeCoins + reward.paidCoins);
}

}

// The catalogue

void ShopManager::replaceProducts(Products newer) {
    products = std::move(newer);
    // This hands the field to a method that assigns it to the same field, which std::map allows.
    // Before the first answer there are no prices to reuse, so listeners hear nothing until the
    // store answers.
    if (isInitialized) onListed(listings); // the prices known so far: the store may take its time
    initialize();
}

void ShopManager::initialize() {
    store->list([this](const IStore::Listings& listed) { onListed(listed); });
}

void ShopManager::onListed(const IStore::Listings& listed) {
    listings = listed;
    // Runs over the whole catalogue, so a product that the store no longer lists becomes
    // unavailable, though it keeps its last price text.
    for (auto& [id, product] : products) {
        const auto listing = listings.find(id);
        product.availableForPurchase = listing != listings.end();
        if (!product.availableForPurchase) continue;
        product.priceString = listing->second.priceText;
        product.price = static_cast<float>(static_cast<double>(listing->second.price));
    }
    // Set before the event, so that listeners who ask isShopInitialized see true. The event fires
    // with each later answer too.
    isInitialized = true;
    onInitialized();
}

const std::string* ShopManager::priceOf(const std::string& productId) const {
    const ProductData* product = products.find(productId);
    return product ? &product->priceString : nullptr;
}

bool ShopManager::isProductIdAvailable(const std::string& productId) const {
    const ProductData* product = products.find(productId);
    return product && product->availableForPurchase;
}

// Taking a pack

std::optional<std::string_view> ShopManager::whyRefused(const std::string& productId) const {
    // The order matters: a product that has passed the second check is in the catalogue, so the
    // find in the third can't come back null.
    if (!service<IConnectionChecker>().hasConnection) return NO_CONNECTION;
    if (!isProductIdAvailable(productId)) return UNAVAILABLE;
    if (!service<IRewardManager>().getRewardById(products.find(productId)->rewardId)) return UNAVAILABLE;
    return std::nullopt;
}

void ShopManager::InitiatePurchase(const std::string& productId, std::function<void()> taken, float countFactor) {
    GameSession& session = *GameSession::Instance();
    if (const auto reason = whyRefused(productId)) return session.onPurchaseError(*reason);

    session.showLoadingScreen();
    // Copies, as replaceProducts may swap the catalogue before the payment is answered. The lambda
    // is mutable because it writes the payment's data into its copy of the pack.
    const auto onPaid = [=, this, pack = *products.find(productId),
                         listing = listings.at(productId)](const Payment& payment) mutable {
        pack.transactionTimestamp = TimeUtils::getUnixTimestamp();
        pack.transactionId = payment.transactionId;
        pack.receipt = payment.receipt;
        pack.isoCurrencyCode = listing.currency;
        pack.amount = listing.price;
        onPurchaseComplete(pack, countFactor);
        if (pack.productType != GameProductType::SHOP_ITEM) // whoever asked for it: a store hands over late what a kill cut off
            service<SpecialOfferAvailabilityChecker>().markAsTaken(pack.productType);
        if (taken) taken();
        report(pack, listing);
    };
    store->pay(productId, countFactor, onPaid, [&session](const std::string& error) { session.onPurchaseError(error); });
}

void ShopManager::onPurchaseComplete(const ProductData& pack, float countFactor) {
    auto& rewards = service<IRewardManager>();
    rewards.setCountFactor(countFactor);
    rewards.applyPaidReward(pack.rewardId);
    rewards.setCountFactor(1); // else all later gifts would be multiplied too

    GameSession& session = *GameSession::Instance();
    session.saveData(); // before the player and the store are told: what is paid for outlives a kill
    engine().files.finish();
    session.sendCoinsGainedEvent(CoinsGainedReason::COINS_PURCHASE, ApplicationConstants::GAIN_PAID_COINS_PURCHASE_EVENT);
    session.InvokeTrackingEvent(Tracking::PURCHASE_COMPLETED, pack);
    RTBA_Manager::onInAppPurchase();
    session.uploadUserData();
    session.showErrorPopup(ErrorPopup::PURCHASE_COMPLETE_MSG, &pack);
    // The manager's factor is back at 1, so the contents to show are multiplied here: 100 coins
    // with a factor of 2 are shown as 200. The message opened just above is where they appear.
    if (const auto reward = rewards.getRewardById(pack.rewardId)) showWhatCame(times(*reward, countFactor));
    const bool isInLevel = service<ISceneDataManager>().currentScene == Scenes::GameScene;
    service<IGameOfWhalesManager>().convertingEvent(makeConvertingParameters(pack), isInLevel ? "game" : "shop");
    session.hideLoadingScreen();
}

// Comes last, when the reward is saved and `taken` has been called. The first service gets the
// price as a float, the second the exact amount turned into a double.
void ShopManager::report(const ProductData& pack, const StoreListing& listing) {
    engine().social.logPurchase(pack.price, pack.isoCurrencyCode,
                                {{"playerID", std::to_string(GameSession::Instance()->GetPlayerId())},
                                 {"transactionID", pack.transactionId},
                                 {"localizedTitle", listing.title},
                                 {"localizedDescription", listing.description},
                                 {"storeSpecificId", listing.storeId},
                                 {"definitionId", pack.productId},
                                 {"count", "1"}});
    engine().offers.purchased(pack.productId, static_cast<double>(pack.amount), pack.isoCurrencyCode, pack.transactionId,
                              pack.receipt);
}
