// What the shop sells and hands over.
#pragma once

#include <cmath>
#include <cstdint>
#include <string>

enum class GameProductType { STARTER_PACK = 1, WEEKLY_OFFER, SHOP_ITEM };

struct Decimal { // exact: 4.99 is 499 with a scale of 2
    std::int64_t number = 0;
    int scale = 0;
    bool operator==(const Decimal&) const = default;
    explicit operator double() const { return static_cast<double>(number) / std::pow(10, scale); }
};

struct ProductData { // a pack; what it holds is the entry of the "rewards" document that it names
    std::string productId{};
    int rewardId = 0;
    int order = 0; // in the shop's list
    bool visible = true;
    std::string description{}; // its header
    int iconId = 0;
    GameProductType productType{};

    // As the store lists it
    bool availableForPurchase = false;
    std::string priceString{};
    float price = 0;

    // As it was taken last
    int transactionTimestamp = 0;
    std::string transactionId{}, receipt{}, isoCurrencyCode{};
    Decimal amount{}; // paid
};
