/*
 * Serves prices from a text document and lets each payment succeed. Both methods call back before
 * they return, so a caller must have its own state ready before the call.
 */
#include "shop/store.h"

#include "engine/binary.h"
#include "engine/json.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/text.h"

#include <algorithm>

namespace {

constexpr std::string_view LISTING = "Data/Shop/listing";

// "4.99" becomes 499 with scale 2, and "5" becomes 5 with scale 0. Text that is no number once the
// point is out is reported as a fault, and the old value stays.
struct DecimalForm { // as it is written, so that nothing is rounded
    static void read(const JsonValue& from, Decimal& into) {
        std::string digits(from.text());
        const std::size_t point = digits.find('.');
        const int scale = point == std::string::npos ? 0 : static_cast<int>(digits.size() - point - 1);
        if (scale > 0) digits.erase(point, 1);
        std::int64_t number = 0;
        if (!JsonValue::number(digits, number)) return from.fault("an amount of money is expected");
        into = {number, scale};
    }
};

struct Entry : StoreListing {
    std::vector<std::string> ids; // one product has another one in each store
    template <class J> void json(J& j) {
        j("ids", ids), j("price", price, DecimalForm{}), j("priceText", priceText), j("currency", currency);
        j("title", title), j("description", description), j("storeId", storeId);
    }
};

}

void ListedStore::list(std::function<void(const Listings&)> listed) {
    std::vector<Entry> entries;
    const auto fault = readJson(resources::text(LISTING).value_or(""), entries);
    if (fault) engine().log.error(concat("[ListedStore] ", LISTING, " line ", fault->line, ": ", fault->text));

    Listings listings;
    // Each id of an entry gets the same listing; emplace keeps the first one when an id comes
    // twice.
    for (const Entry& entry : entries)
        for (const std::string& id : entry.ids) listings.emplace(id, entry);
    listed(listings);
}

// Pays no heed to the product or the factor and never refuses; each payment gets a new transaction
// id.
void ListedStore::pay(const std::string&, float, std::function<void(const Payment&)> paid,
                      std::function<void(const std::string&)>) {
    paid({.transactionId = newIdentifier(), .receipt = ""});
}
