// Where packs are paid for. A real store would join here: it knows the prices, and takes the money.
#pragma once

#include "core/product.h"
#include "engine/json.h"

#include <functional>
#include <map>
#include <string>

struct StoreListing { // of one product
    Decimal price;
    std::string priceText, currency, title, description, storeId;
};
struct Payment {
    std::string transactionId, receipt;
};

class IStore {
public:
    using Listings = std::map<std::string, StoreListing>; // by product id
    virtual ~IStore() = default;
    // Each ends in exactly one call, perhaps before it returns, or in none once the store is gone.
    virtual void list(std::function<void(const Listings&)> listed) = 0;
    virtual void pay(const std::string& productId, std::function<void(const Payment&)> paid,
                     std::function<void(const std::string& error)> refused) = 0;
};

class ListedStore : public IStore { // has the prices of "Data/Shop/listing", and asks for no money
public:
    void list(std::function<void(const Listings&)> listed) override;
    void pay(const std::string& productId, std::function<void(const Payment&)> paid,
             std::function<void(const std::string& error)> refused) override;
};
