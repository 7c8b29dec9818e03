#include <cstdio>

#include "rules/TankModel.h"
#include "server/Broadcasts.h"
#include "server/Offers.h"

namespace {

// 85 per cent of a price are 8.5折, 70 are 7折.
std::string discountOf(const Offer& offer) {
  const int64_t hundredths = (offer.price[0].num * 100 + offer.oldPrice / 2) / offer.oldPrice;
  std::string tenths = std::to_string(hundredths / 10);
  if (hundredths % 10) tenths += '.' + std::to_string(hundredths % 10);
  return tenths;
}

const ShopKeeper market{
    "black_market", [](Request& request, const Offer& offer, int64_t) {
      broadcast(request, BroadcastModel::Event::BoughtInMarket, offer.id,
                {request.player().get<Commander>().name, discountOf(offer),
                 request.tables().of<TankModel>().at(TankId{offer.award[0].id}).name});
      return Outcome{};
    }};

}  // namespace
