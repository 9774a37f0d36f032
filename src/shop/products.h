// The catalogue of everything that can be taken: the shop's packs, and those of the timed offers.
#pragma once

#include "core/product.h"
#include "engine/ordered_map.h"

#include <optional>

class IConfigProvider;

using Products = OrderedMap<std::string, ProductData>; // by product id

// The shop's first, then the offers, the last of them before the others; each brings a second product, whose price is the regular
// one. None when two packs have one id, or the shop has only packs of other stores.
std::optional<Products> gameProducts(const IConfigProvider& configs);
