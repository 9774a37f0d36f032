// The catalogue of everything that can be taken: the shop's packs, and those of the two timed offers.
#pragma once

#include "core/product.h"
#include "engine/ordered_map.h"

#include <optional>

class IConfigProvider;

using Products = OrderedMap<std::string, ProductData>; // by product id

// From the documents "shop", "weeklyOffer" and "starterPack", in this order; each offer brings a second product, whose price is
// the regular one. None when two packs have one id.
std::optional<Products> gameProducts(const IConfigProvider& configs);
