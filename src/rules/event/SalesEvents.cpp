/*
 * Defines three shops that run on timed events: a discount sale, group packs and a limited sale.
 * Each pairs a description, which names its event, with a function that turns the rows of one
 * table into offers for a visit. The first two depend on the tables alone. The limited sale also
 * looks at the event's current run, to close offers the player has used up and to work out the
 * stock that is left.
 */
#include "rules/event/SalesEvents.h"

#include <algorithm>

#include "rules/EventStock.h"

// Kept out of the unnamed namespace because the header declares it for use elsewhere.
const TimedEvent limitSale{"limit_time_sale"};

namespace {

const TimedEvent discount{"discount"};
const TimedEvent groupPurchase{"grouppurchase"};

struct DiscountOffer {
  static constexpr const char* table = "discount";
  int id = 0;
  int tenths = 10;  // of the full price
  int most = 0;
  AwardList award, price;
  static DiscountOffer read(const Record& r) {
    return {.id = r.id(),
            .tenths = r.integer("discount"),
            .most = r.integer("limit_num"),
            .award = r.awards("award"),
            .price = r.awards("expend")};
  }
};

const Shop discountSale{{.name = "discount", .title = "限时折扣", .event = &discount},
                        [](const ShopVisit& visit) {
                          std::vector<Offer> offers;
                          for (const auto& row : visit.tables.of<DiscountOffer>()) {
                            // The table holds only the reduced price, so the full one is worked
                            // back from it: 80 at 8 tenths gives 80 * 10 / 8 = 100. Multiplying
                            // first keeps the precision; what remains is cut off, so 50 at 7
                            // tenths gives 71. Only the first entry of the price is used for this.
                            offers.push_back({.id = row.id,
                                              .award = row.award,
                                              .price = row.price,
                                              .oldPrice = row.price.front().num * 10 / row.tenths,
                                              .most = row.most,
                                              .renewal = Renewal::EachRun});
                          }
                          return offers;
                        }};

struct GroupPurchaseEntity {
  static constexpr const char* table = "grouppurchase";
  int id = 0;
  int section = 0;  // 2 for everybody, 3 for VIPs
  std::string title;
  int vip = 0;
  int64_t price = 0;
  int most = 0;
  AwardList award;
  static GroupPurchaseEntity read(const Record& r) {
    return {.id = r.id(),
            .section = r.integer("shop_type"),
            .title = r.text("title"),
            .vip = r.integer("vip_limit"),
            .price = r.integer<int64_t>("number"),
            .most = r.integer("num"),
            .award = r.awards("award")};
  }
};

const Shop groupPacks{{.name = "grouppurchase", .title = "超值团购", .event = &groupPurchase},
                      [](const ShopVisit& visit) {
                        std::vector<Offer> offers;
                        for (const auto& row : visit.tables.of<GroupPurchaseEntity>()) {
                          // Groups count from 0, so section 2 becomes group 0 and section 3
                          // becomes group 1.
                          offers.push_back({.id = row.id,
                                            .award = row.award,
                                            .price = {{row.price, AwardType::Diamond, 0}},
                                            .name = row.title,
                                            .group = row.section - 2,
                                            .vip = row.vip,
                                            .most = row.most,
                                            .renewal = Renewal::EachRun});
                        }
                        return offers;
                      }};

constexpr Refusal boughtAlready{2982};

const Shop tankSale{{.name = "limit_time_sale", .title = "限时抢购", .event = &limitSale},
                    [](const ShopVisit& visit) {
                      std::vector<Offer> offers;
                      // Empty while the event isn't running. Then no offer is closed and nothing
                      // counts as sold, so the whole total shows as stock.
                      const auto run = limitSale.run(visit.tables, visit.player, visit.now);
                      for (const auto& row : visit.tables.of<LimitSaleOffer>()) {
                        Offer offer{.id = row.id,
                                    .award = row.award,
                                    .price = {{row.price, row.currency, 0}},
                                    .oldPrice = row.oldPrice,
                                    .most = row.most,
                                    .renewal = Renewal::EachRun};
                        // An offer with nothing left for this player stays in the list, closed
                        // with a reason, rather than vanishing.
                        if (run && leftOf(visit, *Shop::find("limit_time_sale"), offer) == 0)
                          offer.closed = boughtAlready;
                        // Sales are counted for each run under the row's own key,
                        // "limit_time_sale.4" for id 4, so a purchase has to be recorded under the
                        // same key.
                        const int64_t sold =
                            run ? visit.player.get<EventStock>().in(*run, row.stock()) : 0;
                        // If 53 were sold of a total of 50, this gives 0, not -3.
                        offer.stock = std::max<int64_t>(0, row.total - sold);
                        offers.push_back(std::move(offer));
                      }
                      return offers;
                    }};

}  // namespace
