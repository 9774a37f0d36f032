/*
 * Builds the catalogue from the shop document and the documents of the timed offers. Both kinds
 * become ProductData and go through one Merge, which keeps the order they arrive in and remembers
 * whether a product id came twice. The shop's packs must go in first, because the check for a shop
 * without usable packs looks at the Merge before an offer is in it.
 */
#include "shop/products.h"

#include "engine/services.h"
#include "engine/text.h"
#include "shop/offer_rules.h"

#include <ranges>

namespace {

constexpr int OFFERS_ORDER = 10;

class Merge {
public:
    void add(ProductData product) {
        if (product.productId.empty()) return; // this store doesn't sell it
        // The merge goes on after a clash, so that one run logs each of them; result() then gives
        // nothing.
        if (products.find(product.productId)) {
            engine().log.error(concat("[GameProductsProvider] two packs have the product id ", product.productId));
            isSound = false;
        }
        products.emplace_back(product.productId, std::move(product));
    }
    void add(const OfferConfig& offer, GameProductType type) {
        ProductData product{.productId = offer.productId(),
                            .rewardId = offer.rewardId,
                            .order = OFFERS_ORDER,
                            .visible = false,
                            .description = offer.header,
                            .iconId = offer.iconId,
                            .productType = type};
        // Copied, not moved, as the same product is added again below under its regular id. With
        // equal ids that second add would count as a clash, hence the return.
        add(product);
        if (offer.regularProductId() == offer.productId()) return;
        product.productId = offer.regularProductId();
        add(std::move(product));
    }
    bool isEmpty() const { return products.empty(); }
    std::optional<Products> result() { return isSound ? std::optional(std::move(products)) : std::nullopt; }

private:
    Products products;
    bool isSound = true;
};

}

std::optional<Products> gameProducts(const IConfigProvider& configs) {
    Merge merge;
    const auto shop = configs.getConfig<ShopConfig>();
    for (const ShopItem& item : shop->items)
        merge.add({.productId = item.productId(),
                   .rewardId = item.rewardId,
                   .order = item.orderId,
                   .visible = item.visible,
                   .description = item.header,
                   .iconId = item.iconId,
                   .productType = GameProductType::SHOP_ITEM});
    // A shop document without any items passes.
    if (merge.isEmpty() && !shop->items.empty()) {
        engine().log.error("[GameProductsProvider] the shop has only packs of other stores");
        return std::nullopt;
    }
    for (const OfferRules& offer : TIMED_OFFERS | std::views::reverse) merge.add(*offer.config(configs), offer.type);
    return merge.result();
}
