#pragma once

#include "rules/Offer.h"
#include "server/Request.h"

// What a shop does beside selling: it may refuse, count a stock that all share, tell the city.
// Happens within the purchase, once it has been paid for.
//
//   const ShopKeeper market{"black_market", [](Request& request, const Offer& offer, int64_t count)
//   {
//     broadcast(request, BroadcastModel::Event::BoughtInMarket, offer.id, {name});
//     return Outcome{};
//   }};
class ShopKeeper {
 public:
  using Sold = Outcome (*)(Request& request, const Offer& offer, int64_t count);
  ShopKeeper(const char* shop, Sold sold);
};
