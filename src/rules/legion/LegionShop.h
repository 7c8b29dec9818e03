#pragma once

#include "rules/Offer.h"

// What the legion war's chests buy: some goods always, others drawn anew each week.
extern const Shop legionShop;
