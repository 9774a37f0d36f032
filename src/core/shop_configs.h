// What the shop and its timed offers sell. Each entry grants a bundle of the "rewards" document.
#pragma once

#include "core/base_config.h"

#include <vector>

struct StoreIds { // the same product in each store
    std::string apple, google, editor;
    const std::string& here() const; // of the platform that the game runs on; empty where there is no store
};

struct ShopItem {
    int iconId = 0, orderId = 0;
    std::string header;
    int rewardId = 0;
    StoreIds purchaseId;
    bool visible = false;
    const std::string& productId() const { return purchaseId.here(); }
    const std::string& storeIndependentId() const { return productId(); }
    template <class J> void json(J& j) {
        j("iconId", iconId), j("orderId", orderId), j("header", header), j("rewardId", rewardId);
        j("applePurchaseId", purchaseId.apple), j("googlePurchaseId", purchaseId.google),
            j("editorPurchaseId", purchaseId.editor);
        j("visible", visible);
    }
};

struct ShopConfig : BaseConfig {
    static constexpr std::string_view NAME = ConfigNames::SHOP_CONFIG;
    static constexpr std::array<std::string_view, 1> MAIN_MEMBERS{"items"};
    std::vector<ShopItem> items;
    template <class J> void json(J& j) { BaseConfig::json(j), j("items", items); }
};

struct OfferConfig : BaseConfig {
    static constexpr std::array<std::string_view, 1> MAIN_MEMBERS{"rewardId"};
    int iconId = 0;
    std::string header;
    int rewardId = 0;
    StoreIds purchaseId, infoPriceId; // the second one's price is shown as the regular one
    int availableAfterLevel = 0;
    const std::string& productId() const { return purchaseId.here(); }
    const std::string& regularProductId() const { return infoPriceId.here(); }
    template <class J> void json(J& j) {
        BaseConfig::json(j);
        j("iconId", iconId), j("header", header), j("rewardId", rewardId);
        j("applePurchaseId", purchaseId.apple), j("googlePurchaseId", purchaseId.google),
            j("editorPurchaseId", purchaseId.editor);
        j("appleInfoPriceId", infoPriceId.apple), j("googleInfoPriceId", infoPriceId.google);
        j("editorInfoPriceId", infoPriceId.editor), j("availableAfterLevel", availableAfterLevel);
    }
};

// The server says when the offers stand; the last members only travel with the documents.
struct StarterPackConfig : OfferConfig {
    static constexpr std::string_view NAME = ConfigNames::STARTER_PACK_CONFIG;
    int availableFor = 0, recoilTime = 0;
    template <class J> void json(J& j) { OfferConfig::json(j), j("availableFor", availableFor), j("recoilTime", recoilTime); }
};
struct WeeklyOfferConfig : OfferConfig {
    static constexpr std::string_view NAME = ConfigNames::WEEKLY_OFFER_CONFIG;
    int startDay = 0, availableFor = 0;
    template <class J> void json(J& j) { OfferConfig::json(j), j("startDay", startDay), j("availableFor", availableFor); }
};
