/*
 * Turns the shop manager's catalogue into the data that the shop's screen binds to. ShopContext
 * collects the shop items with a known reward, sorts them by their order and builds a tile for
 * each: the first ones go in pairs into rows, the rest stand alone. The tiles take texts and
 * prices when they are made, so newer prices need a new ShopContext.
 */
#include "shop/shop_context.h"

#include "core/app_services.h"
#include "core/reward_configs.h"
#include "core/session.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/text.h"
#include "shop/pack_contents.h"
#include "shop/shop_manager.h"

#include <algorithm>

namespace {

constexpr std::string_view SMALL = "small", BIG = "big", ICONS = "View/Textures/UI/UIShopIcons";
constexpr std::size_t ORDER_TO_START_BIG_ITEMS = 4;

// Searches the sheet by name: id 3 looks for "coin_pack3". Null when the sheet has no such
// picture.
const Picture* shopIcon(int id) {
    const std::string name = concat("coin_pack", id);
    const std::vector<const Picture*> pictures = resources::sheet(ICONS);
    const auto found = std::ranges::find(pictures, name, &Picture::name);
    return found == pictures.end() ? nullptr : *found;
}

// Points into the shop manager's catalogue, so it must not be kept beyond the building of the
// context: replacing the products would leave the pointer dangling.
struct Pack {
    const ProductData* product;
    RewardItem reward;
};

std::vector<Pack> shopPacks(const ShopManager& shop) { // equal ones as the document has them
    constexpr auto ORDER = [](const Pack& pack) { return pack.product->order; };
    std::vector<Pack> packs;
    const auto rewards = service<IConfigProvider>().getConfig<RewardsConfig>();
    for (const auto& [id, product] : shop.getProducts()) {
        if (product.productType != GameProductType::SHOP_ITEM) continue;
        // Inserting at the upper bound keeps the list sorted at each step and puts a pack behind
        // earlier ones of the same order.
        if (const auto reward = rewards->getReward(product.rewardId))
            packs.insert(std::ranges::upper_bound(packs, product.order, {}, ORDER), {&product, *reward});
        else
            engine().log.error(concat("[ShopContext] ", id, " holds the reward ", product.rewardId, ", which is unknown"));
    }
    return packs;
}

}

ShopItemContext::ShopItemContext(const ProductData& pack, const RewardItem& reward, std::string_view type) {
    header = pack.description;
    this->type = std::string(type);
    if (!shopIcon(pack.iconId)) engine().log.error(concat("Shop icon is not available. Icon id: ", pack.iconId));
    // An unknown icon falls back to number 1; the picture is still null if the sheet lacks that
    // one too.
    icon = shopIcon(pack.iconId) ? pack.iconId : 1;
    picture = shopIcon(icon);
    set("extras", besideCoins(reward));
    price = pack.priceString;
    coins = reward.freeCoins + reward.paidCoins;
    set("commandBuyItem", command([id = pack.productId] { service<ShopManager>().InitiatePurchase(id); }));
}

ShopTwoItemsContext::ShopTwoItemsContext(std::shared_ptr<ShopItemContext> first, std::shared_ptr<ShopItemContext> second) {
    type = std::string(SMALL);
    hasItem2 = second != nullptr;
    set("item1", std::move(first));
    if (second) set("item2", std::move(second));
}

ShopContext::ShopContext(const ShopManager& shop) {
    const std::vector<Pack> packs = shopPacks(shop);
    const auto tile = [&](std::size_t place, std::string_view type) {
        return std::make_shared<ShopItemContext>(*packs[place].product, packs[place].reward, type);
    };
    // Seven packs give the rows 0+1 and 2+3, then 4, 5 and 6 as big tiles; three give 0+1 and a
    // row with 2 alone.
    const std::size_t smallOnes = std::min(packs.size(), ORDER_TO_START_BIG_ITEMS);
    for (std::size_t i = 0; i < smallOnes; i += 2)
        items->Add(std::make_shared<ShopTwoItemsContext>(tile(i, SMALL), i + 1 < smallOnes ? tile(i + 1, SMALL) : nullptr));
    for (std::size_t i = smallOnes; i < packs.size(); ++i) items->Add(tile(i, BIG));
    set("items", items);
}
