#include "rules/TankModel.h"
#include "server/Offer.h"
#include "server/talk/Broadcast.h"

namespace {

const ShopKeeper market{
    "black_market", [](Request& request, const Offer& offer, int64_t) {
      broadcast(request, BroadcastModel::Event::BoughtInMarket, offer.id,
                {request.player().get<Commander>().name, offer.tenths(),
                 request.tables().of<TankModel>().at(TankId{offer.award[0].id}).name});
      return Outcome{};
    }};

}  // namespace
