#pragma once

#include "rules/Ids.h"
#include "rules/Offer.h"

// Sells for the legion war's chests: some goods always, others drawn anew each week.
extern const Shop legionShop;

// Whether something there is paid with this item.
bool legionShopTakes(const Tables& tables, ItemId item);
