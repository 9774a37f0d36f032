// Where packs are paid for. A real store would join here, made in src/shop/start_up.cpp: it knows the prices, and takes the
// money. It answers on the game's own thread. What else it has to see to:
//   - `list` asks for the prices of all of `service<ShopManager>().getProducts()`. Newer documents from the server change these:
//     then it is called again.
//   - What it doesn't list isn't sold. Without a connection it answers `list` later, not with nothing: the shop waits.
//   - The loading screen stays until `pay` is answered. What the player calls off, or can't pay at once, is refused with a text
//     that says so: the game shows it.
//   - When `paid` returns, the pack is on the disk, unless that is full. Only then may the payment be closed as delivered, and
//     never be told again: the game gives a pack each time.
//   - Who has paid may still lack the pack: the game was killed before `paid`, or the payment took days. The store remembers that
//     payment and its `countFactor` from run to run. Once `isProductIdAvailable`, there is a connection and
//     `scene::first<ILobby>()` is free, it calls `service<ShopManager>().InitiatePurchase` itself, with that factor, and answers
//     the `pay` that this brings at once, without taking money again.
//   - Before that the player may ask for the same pack, as its offer can be open again. This `pay`, if its factor is the same, is
//     answered in the same way: else the player pays twice.
//   - A pack that comes late holds what the documents say by then. One whose product id they no longer name never comes: so a
//     weekly offer has the same id each week.
//   - The game takes nothing back after a refund.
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
    virtual void pay(const std::string& productId, float countFactor, std::function<void(const Payment&)> paid,
                     std::function<void(const std::string& error)> refused) = 0;
};

class ListedStore : public IStore { // has the prices of "Data/Shop/listing", and asks for no money
public:
    void list(std::function<void(const Listings&)> listed) override;
    void pay(const std::string& productId, float countFactor, std::function<void(const Payment&)> paid,
             std::function<void(const std::string& error)> refused) override;
};
