/*
 * Takes part in the running events, one after another in a fixed order. The cat, the draws and the
 * mine all take diamonds, so the earlier ones have first call on them; draws that cost something
 * and the mine stop before the reserve is touched. Energy and supply points are used after that.
 * Rules and holdings are asked again before each request, as the last one may have changed them.
 */
#include <algorithm>
#include <functional>

#include "rules/Offer.h"
#include "rules/event/Assembly.h"
#include "rules/event/DrawEvent.h"
#include "rules/event/EnergyGathering.h"
#include "rules/event/IronMineDig.h"
#include "rules/event/LuckyCat.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int64_t kSaved = 3000;  // diamonds that no event gets

// What is free, and draws with diamonds to spare.
void draw(Life& life) {
  for (const DrawEvent* event : DrawEvent::all()) {
    const auto run = event->run(life.tables(), life.player(), life.now());
    if (!run) continue;
    // Worked out anew for each draw, because a free one may be followed by one that costs.
    const auto price = [&] { return event->price(life.player(), *run, 1, 1, life.now()); };
    // More than the reserve has to remain: with 3,100 diamonds a draw for 99 is made, one for 100
    // is not.
    while (price() == 0 || life.has(AwardType::Diamond) - price() > kSaved) {
      if (!life.request("event.draw", {{"event", event->terms().name}, {"count", 1}})) return;
    }
  }
}

// Nobody loses by the cat.
void takeChances(Life& life) {
  while (!whyNotTakeChance(life.tables(), life.player(), life.now())) {
    const auto run = luckyCat.run(life.tables(), life.player(), life.now()).value();
    // The number of chances taken is also the index of the next row: after two, rows()[2] holds
    // the price.
    const auto next = size_t(stateOf<LuckyCat>(life.player(), run).taken);
    // Only the price itself must be in hand; the reserve is not held back here, unlike in draw and
    // dig.
    if (life.has(AwardType::Diamond) < life.tables().of<LuckyChance>().rows()[next].price) return;
    if (!life.request("lucky_cat.take")) return;
  }
}

void useEnergy(Life& life) {
  const Tables& tables = life.tables();
  while (!whyNotAssemble(tables, life.player(), false, life.now())) {
    if (!life.request("assembly.step")) return;
  }
  while (!whyNotMergeEnergy(tables, life.player(), life.now())) {
    if (!life.request("junengpinhe.merge")) return;
  }
}

// Orange iron, doubled as long as it succeeds four times in five.
void dig(Life& life) {
  constexpr int kMine = 3, kChance = 800;
  const auto run = ironMineDig.run(life.tables(), life.player(), life.now());
  if (!run) return;
  const auto& steps = life.tables().of<IronMineDoubling>().at(kMine);
  // Read again at each use, since digging and doubling change it.
  const auto own = [&] { return stateOf<IronMineDig>(life.player(), *run); };
  const auto affords = [&](int64_t price) { return life.has(AwardType::Diamond) - price > kSaved; };
  while (own().digs.today(life.now()) < digsPerDay &&
         affords(life.tables().of<IronMine>().at(kMine).price)) {
    if (!life.request("iron_mine.dig", {{"mine", kMine}})) return;
    // The chances are in thousandths, and the doublings made so far pick the chance and the price
    // of the next one. The first doubling thus uses entry 0.
    while (own().mine != 0 && steps.chances[size_t(own().doublings)] >= kChance &&
           affords(steps.prices[size_t(own().doublings)])) {
      if (!life.request("iron_mine.double")) return;
    }
  }
}

// The dearest goods first, and what is left goes to the cheap ones.
void exchangeSupplies(Life& life) {
  const Shop& shop = *Shop::find("military_supply");
  const ShopVisit visit{life.tables(), life.player(), life.now()};
  auto offers = shop.offers(visit);
  // Stable, so that offers with the same price keep the order of the shop. With 800 points and
  // goods for 500, 200 and 50, none of them limited, one of the first, one of the second and two
  // of the third are bought.
  std::ranges::stable_sort(offers, std::greater(),
                           [](const Offer& offer) { return offer.price.front().num; });
  for (const Offer& offer : offers) {
    if (offer.price.front().type != AwardType::SupplyPoint) continue;
    // The visit is made anew for each quote, so that it sees the points and purchases after the
    // last request.
    while (!quote({life.tables(), life.player(), life.now()}, shop, offer, 1).refusal) {
      if (!life.request("offer.buy", {{"shop", shop.terms().name}, {"offer", offer.id}})) return;
    }
  }
}

const Habit events{"events", When::Strengthen, [](Life& life) {
                     takeChances(life);
                     draw(life);
                     useEnergy(life);
                     dig(life);
                     exchangeSupplies(life);
                   }};

}  // namespace
