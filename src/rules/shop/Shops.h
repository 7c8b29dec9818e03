#pragma once

#include "rules/Offer.h"

// What the shop hub leads to. Their goods are offers, which the server sells by one request.
extern const Shop propShop;
extern const Shop tankFactory;
extern const Shop blackMarket;
// Reputation for diamonds, in the battle room.
extern const Shop reputationShop;
