/*
 * Builds the goods of four shops as lists of offers, made anew from the tables at each visit. Each
 * shop pairs its name and title with a function that turns table rows into offers. Three of the
 * lists are the same for everybody; the black market instead draws a few rows by weight, seeded by
 * player and day. Since nothing of that draw is stored, it has to come out the same whenever it is
 * repeated within the day.
 */
#include "rules/shop/Shops.h"

#include <cmath>

#include "rules/Commander.h"
#include "rules/Random.h"
#include "rules/data/Tables.h"

namespace {

// The tables name their amount differently, but the kind of money is read from "coin" each time.
AwardEntry priceOf(const Record& record, const char* amount) {
  return {record.integer<int64_t>(amount), record.integer<AwardType>("coin"), 0};
}

struct PropGoods {
  static constexpr const char* table = "prop_shop";
  int id = 0;
  AwardList award;
  AwardEntry price;
  int vip = 0;
  int most = 0;  // a day

  static PropGoods read(const Record& r) {
    // The values go in by position, so their order must follow that of the fields above.
    return {r.id(), r.awards("award"), priceOf(r, "price"), r.integer("vip_limit"),
            r.integer("day_limit")};
  }
};

struct FactoryTank {
  static constexpr const char* table = "tank_factory";
  int id = 0;
  int tank = 0;
  AwardEntry price;

  static FactoryTank read(const Record& r) {
    return {r.id(), r.integer("tank_id"), priceOf(r, "price")};
  }
};

struct ReputationTank {
  static constexpr const char* table = "reputation_tank";
  int id = 0;
  int tank = 0;
  int64_t iron = 0, reputation = 0;
  int place = 0;
  static constexpr auto order = &ReputationTank::place;

  static ReputationTank read(const Record& r) {
    return {r.id(), r.integer("tank_id"), r.integer<int64_t>("orange_iron"),
            r.integer<int64_t>("reputation"), r.integer("sort")};
  }
};

struct MarketTank {
  static constexpr const char* table = "market";
  int id = 0;
  AwardList award;
  AwardEntry full;
  int percent = 100;  // of the full price
  int weight = 0;

  // A fraction of a piece of iron counts as a whole one from one half on.
  int64_t price() const { return (full.num * percent + 50) / 100; }

  static MarketTank read(const Record& r) {
    // Rounding is needed because a product such as 0.29 * 100 can fall just below 29, and cutting
    // it off would give 28. A discount of 1 means the full price.
    return {r.id(), r.awards("award"), priceOf(r, "original"),
            static_cast<int>(std::lround(r.real("discount", 1) * 100)), r.integer("weight")};
  }
};

struct ReputationTier {
  static constexpr const char* table = "overawe";
  int id = 0;
  int64_t diamonds = 0, reputation = 0;

  static ReputationTier read(const Record& r) {
    return {r.id(), r.integer<int64_t>("diamond"), r.integer<int64_t>("reputation")};
  }
};

// Two tables share the factory's list, and this keeps their offer ids apart: row 7 of the
// reputation tanks becomes offer 1007. Ids in the factory's own table must stay clear of that
// range.
constexpr int firstReputationTank = 1000;  // among the factory's offers
constexpr size_t marketOffers = 4;         // a day, each another tank

// A player finds the same ones all day long, and others than their neighbours.
std::vector<const MarketTank*> drawMarket(const ShopVisit& visit) {
  std::vector<const MarketTank*> left, drawn;
  for (const auto& row : visit.tables.of<MarketTank>()) {
    // A row of weight 0 is thus kept out of the market altogether.
    if (row.weight > 0) left.push_back(&row);
  }
  const auto player = static_cast<uint64_t>(visit.player.get<Commander>().id);
  // The factor keeps the seeds of neighbours apart: the next player's seed for a day equals this
  // one's only 100003 days later. A change to the market's rows or to this formula changes the
  // offers even in the middle of a day.
  Random random(player * 100'003 + static_cast<uint64_t>(dayOf(visit.now)));
  // With fewer than four different awards to choose from, the list simply ends up shorter.
  while (drawn.size() < marketOffers && !left.empty()) {
    const MarketTank* row = random.pick(left, [](const MarketTank* row) { return row->weight; });
    drawn.push_back(row);
    // This removes the drawn row and also others with the same award, such as one tank at another
    // discount. The pointer in drawn stays good, as it leads into the table and not into left.
    std::erase_if(left, [&](const MarketTank* other) { return other->award == row->award; });
  }
  return drawn;
}

}  // namespace

const Shop propShop{{.name = "prop_shop", .title = "道具商店"}, [](const ShopVisit& visit) {
                      std::vector<Offer> offers;
                      for (const auto& row : visit.tables.of<PropGoods>()) {
                        offers.push_back({.id = row.id,
                                          .award = row.award,
                                          .price = {row.price},
                                          .vip = row.vip,
                                          .most = row.most,
                                          .renewal = Renewal::Daily});
                      }
                      return offers;
                    }};

const Shop tankFactory{
    {.name = "tank_factory", .title = "坦克工厂"}, [](const ShopVisit& visit) {
      std::vector<Offer> offers;
      for (const auto& row : visit.tables.of<FactoryTank>()) {
        offers.push_back(
            {.id = row.id, .award = {{1, AwardType::Tank, row.tank}}, .price = {row.price}});
      }
      for (const auto& row : visit.tables.of<ReputationTank>()) {
        // One offer with two entries in its price, iron and reputation.
        offers.push_back({.id = firstReputationTank + row.id,
                          .award = {{1, AwardType::Tank, row.tank}},
                          .price = {{row.iron, AwardType::OrangeIron, 0},
                                    {row.reputation, AwardType::Reputation, 0}}});
      }
      return offers;
    }};

const Shop blackMarket{{.name = "black_market", .title = "黑市"}, [](const ShopVisit& visit) {
                         std::vector<Offer> offers;
                         for (const MarketTank* row : drawMarket(visit)) {
                           // An offer keeps the id of its table row, whatever its place in the
                           // draw. For a full price of 50 at 85 per cent the player pays (50 * 85
                           // + 50) / 100 = 43, and 50 is given as the old price.
                           offers.push_back({.id = row->id,
                                             .award = row->award,
                                             .price = {{row->price(), row->full.type, 0}},
                                             .oldPrice = row->full.num,
                                             .most = 1,
                                             .renewal = Renewal::Daily});
                         }
                         return offers;
                       }};

// The better a tier pays, the less often.
const Shop reputationShop{
    {.name = "reputation", .title = "兑换声望"}, [](const ShopVisit& visit) {
      std::vector<Offer> offers;
      int most = 1;
      for (const auto& row : visit.tables.of<ReputationTier>()) {
        offers.push_back({.id = row.id,
                          .award = {{row.reputation, AwardType::Reputation, 0}},
                          .price = {{row.diamonds, AwardType::Diamond, 0}},
                          .most = most,
                          .renewal = Renewal::Daily});
        // The limits a day run 1, 3, 9, 27 in the order of the rows. They hang on that order
        // alone, so the tier that pays best must come first, and a row put in front shifts the
        // limits of those after it.
        most *= 3;
      }
      return offers;
    }};
