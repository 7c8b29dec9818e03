/*
 * Puts together the weekly offers of the legion shop from its table. The run of the weekly event
 * gives a start time, which seeds the draw, so the selection needs no storage and can be worked
 * out again at each visit.
 */
#include "rules/legion/LegionShop.h"

#include <algorithm>

#include "rules/Random.h"
#include "rules/TimedEvent.h"
#include "rules/data/Tables.h"
#include "rules/legion/Legion.h"

namespace {

struct LegionGoods {
  static constexpr const char* table = "legion_shop";
  int id = 0;
  AwardList award, price;
  int group = 0;
  int weight = 0;
  int most = 0;  // a week

  static LegionGoods read(const Record& r) {
    return {.id = r.id(),
            .award = r.awards("award"),
            .price = r.awards("exchange_award"),
            .group = r.integer("label"),
            .weight = r.integer("weight"),
            .most = r.integer("max_num")};
  }
};

constexpr size_t drawnOfGroup[] = {0, 2, 6};  // of the groups 1 to 3; of the first all are on sale

const TimedEvent week{"legion_shop"};

// The same for everybody: people talk of what is on sale.
std::vector<const LegionGoods*> goodsOf(const Tables& tables, Time weekStart) {
  std::vector<const LegionGoods*> all;
  for (int group = 1; group <= 3; ++group) {
    std::vector<const LegionGoods*> rows;
    for (const LegionGoods& row : tables.of<LegionGoods>()) {
      // A weight of 0 keeps a row off sale, even in the group that isn't drawn.
      if (row.group == group && row.weight > 0) rows.push_back(&row);
    }
    if (const size_t count = drawnOfGroup[group - 1]; count && count < rows.size()) {
      // Adding the group gives each group its own sequence. Changing rows or weights in the middle
      // of a week can change what is on sale.
      Random random(static_cast<uint64_t>(weekStart + group));
      std::vector<const LegionGoods*> drawn;
      while (drawn.size() < count) {
        drawn.push_back(random.pick(rows, [](const LegionGoods* row) { return row->weight; }));
        // Removing the drawn row prevents duplicates. The loop ends because there are more rows
        // than draws.
        std::erase(rows, drawn.back());
      }
      rows = std::move(drawn);
    }
    all.insert(all.end(), rows.begin(), rows.end());
  }
  return all;
}

}  // namespace

const Shop legionShop{
    {.name = "legion_shop", .title = "军团商店", .event = &week}, [](const ShopVisit& visit) {
      std::vector<Offer> offers;
      const auto run = week.run(visit.tables, visit.player, visit.now);
      if (!run) return offers;
      for (const LegionGoods* row : goodsOf(visit.tables, run->start)) {
        Offer offer{.id = row->id, .award = row->award, .price = row->price, .group = row->group};
        // Players without a legion see the goods but can't buy them.
        if (!inLegion(visit.player)) offer.closed = notInLegion;
        offer.most = row->most;
        offer.renewal = Renewal::EachRun;
        offers.push_back(std::move(offer));
      }
      return offers;
    }};

// Searches the whole table, so an item counts even if nothing drawn this week asks for it.
bool legionShopTakes(const Tables& tables, ItemId item) {
  return std::ranges::any_of(tables.of<LegionGoods>(), [item](const LegionGoods& row) {
    return std::ranges::any_of(row.price, [item](const AwardEntry& part) {
      return part.type == AwardType::Item && ItemId{part.id} == item;
    });
  });
}
