/*
 * Ties the shop's component classes to the names they are registered under. The names are plain
 * text, so renaming a class leaves its registered name as it was until the text is changed too.
 */
#include "app/registration.h"

#include "engine/templates.h"
#include "shop/gow_offer.h"
#include "shop/packs_list.h"
#include "shop/shop_popup.h"
#include "shop/timed_offer.h"

void registerShop() {
    registerComponent<ShopPopup>("ShopPopup");
    registerComponent<PacksList>("PacksList");
    registerComponent<TimedOfferPopup>("TimedOfferPopup");
    registerComponent<StarterPackPopup>("StarterPackPopup");
    registerComponent<WeeklyOfferPopup>("WeeklyOfferPopup");
    registerComponent<TimedOfferIcon>("TimedOfferIcon");
    registerComponent<SpecialOfferElement>("SpecialOfferElement");
    registerComponent<SpecialOfferElementsProvider>("SpecialOfferElementsProvider");
    registerComponent<GameOfWhalesOfferPopup>("GameOfWhalesOfferPopup");
}
