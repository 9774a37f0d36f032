/*
 * Registers the shop's services and links them: the shop manager with its catalogue and store, the
 * "shop" and "showShopPopup" entries of the bound model, and the check for timed offers. Newer
 * documents rebuild the catalogue, which makes the manager ask the store again and, through
 * onInitialized, replaces the "shop" data.
 */
#include "app/start_up.h"
#include "core/config_provider.h"
#include "core/shop_configs.h"
#include "shop/game_of_whales.h"
#include "shop/gow_offer.h"
#include "shop/packs_list.h"
#include "shop/shop_context.h"
#include "shop/shop_manager.h"
#include "shop/shop_popup.h"
#include "shop/special_offer_availability_checker.h"
#include "ui/binding/data_bind_context.h"
#include "ui/lobby/transition_scene_manager.h"

namespace {

// Tries the documents as they are, and after each failure replaces one more with its embedded
// version: first the shop's, then the starter pack's, then the weekly offer's. If the last try
// fails too, the catalogue is empty, and start-up goes on.
Products catalogue() {
    auto& configs = service<IConfigProvider>();
    for (const std::string_view document : {ShopConfig::NAME, StarterPackConfig::NAME, WeeklyOfferConfig::NAME}) {
        if (auto products = gameProducts(configs)) return *std::move(products);
        configs.setConfig(EmbeddedConfigProvider().getConfig(document)); // what can't be sold is shown to nobody
    }
    return gameProducts(configs).value_or(Products());
}

}

void startUp::offersService() {
    registerIfAbsent<GameOfWhalesOfferProvider>(std::make_unique<GameOfWhalesOfferProvider>);
    registerIfAbsent<IGameOfWhalesManager>(std::make_unique<GameOfWhalesManager>); // starts the service, which may offer at once
}

void startUp::shopCatalogue() {
    registerIfAbsent<ShopManager>([] { return std::make_unique<ShopManager>(catalogue(), std::make_unique<ListedStore>()); });
    auto& shop = service<ShopManager>();
    // The same object under its interface, so both ways to ask for it share one catalogue.
    registerIfAbsent<IShopManager>([&] { return static_cast<IShopManager*>(&shop); });

    DataBindContext& model = service<IModel>().getRootContext();
    // Subscribed before initialize() below, because the store may answer within that call and the
    // first event would be missed.
    shop.onInitialized.add([&] { model.set("shop", std::make_shared<ShopContext>(shop)); });
    model.set("showShopPopup", command([] {
                  if (scene::first<PacksList>()) return; // it is open already
                  if (auto* popups = scene::first<SimplePopupManager>()) popups->showPopup<ShopPopup>();
              }));
    shop.initialize();
    service<IConfigProvider>().onUpdated.add(GameSession::Instance(), [&] { shop.replaceProducts(catalogue()); });
}

void startUp::offersParameters() {
    registerIfAbsent<IGameOfWhalesParametersMaker>(std::make_unique<GameOfWhalesParametersMaker>);
}

void startUp::offerAvailability() {
    registerIfAbsent<SpecialOfferAvailabilityChecker>(std::make_unique<SpecialOfferAvailabilityChecker>);
    auto& checker = service<SpecialOfferAvailabilityChecker>();
    registerIfAbsent<ISpecialOfferAvailabilityChecker>([&] { return static_cast<ISpecialOfferAvailabilityChecker*>(&checker); });
    checker.check();
    TransitionSceneManager::entered.add(GameSession::Instance(), showOffersOfService);
}
