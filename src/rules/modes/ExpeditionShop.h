#pragma once

#include "rules/Offer.h"

// Sells for expedition coins.
extern const Shop expeditionShop;
