#include "rules/event/SalesEvents.h"

#include "rules/EventStock.h"
#include "server/Offer.h"
#include "server/Request.h"

namespace {

// The stock is shared by the whole district.
const ShopKeeper tankSale{
    "limit_time_sale", [](Request& request, const Offer& offer, int64_t count) -> Outcome {
      const auto run = limitSale.run(request.tables(), request.district(), request.now());
      if (!run) return eventOver;
      const auto& row = request.tables().of<LimitSaleOffer>().at(offer.id);
      auto& stock = request.district().edit<EventStock>();
      if (stock.in(*run, row.stock()) + count > row.total) return outOfStock;
      stock.add(*run, row.stock(), count);
      return done;
    }};

}  // namespace
