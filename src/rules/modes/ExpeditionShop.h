#pragma once

#include "rules/Offer.h"

// What expedition coins buy.
extern const Shop expeditionShop;
