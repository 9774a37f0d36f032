// What the shop hands over when something has been bought.
#pragma once

enum class GameProductType { STARTER_PACK = 1, WEEKLY_OFFER, SHOP_ITEM };
struct ProductData {
    GameProductType productType = GameProductType::SHOP_ITEM;
};
