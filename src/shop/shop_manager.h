#pragma once

#include "shop/products.h"
#include "shop/store.h"
#include "ui/popups/popup_managers.h"

// Holds the catalogue and is the one way to take a pack.
class ShopManager : public IShopManager {
public:
    ShopManager(Products products, std::unique_ptr<IStore> store) : products(std::move(products)), store(std::move(store)) {}
    void initialize(); // asks the store for its prices
    void replaceProducts(Products newer);
    bool isShopInitialized() const override { return isInitialized; }
    const Products& getProducts() const { return products; }
    const std::string* priceOf(const std::string& productId) const; // as a text; none when it is not in the catalogue
    bool isProductIdAvailable(const std::string& productId) const;

    // The player gets all that the pack holds, times the factor, and then `taken` is called; or nothing but a message that says
    // why not.
    void InitiatePurchase(const std::string& productId, std::function<void()> taken = {}, float countFactor = 1);

private:
    void onListed(const IStore::Listings& listed);
    std::optional<std::string_view> whyRefused(const std::string& productId) const;
    void onPurchaseComplete(const ProductData& pack, float countFactor);
    static void report(const ProductData& pack, const StoreListing& listing);

    Products products;
    std::unique_ptr<IStore> store;
    IStore::Listings listings;
    bool isInitialized = false;
};
