#include "server/Offer.h"

#include <map>

#include "rules/garage/Alloy.h"

namespace {

auto& keepers() {
  static std::multimap<std::string, ShopKeeper::Sold, std::less<>> all;
  return all;
}

Outcome buy(Request& request) {
  const auto name = request.arg<std::string>("shop");
  const Shop* shop = Shop::find(name);
  if (!shop) return notUnderstood;
  const ShopVisit visit{request.tables(), request.player(), request.now()};
  const auto offer = shop->offer(visit, request.arg<int>("offer"));
  if (!offer) return offerGone;  // it may have been there a moment ago
  const auto count = request.arg<int64_t>("count", 1);
  const Quote deal = quote(visit, *shop, *offer, count);
  if (deal.refusal) return deal.refusal;
  // What the player saw and agreed to.
  if (request.arg<AwardList>("price", deal.price) != deal.price) return priceChanged;

  if (const Outcome no = request.pay(deal.price)) return no;
  countPurchase(request.player(), visit, *shop, *offer, count);
  request.grant(deal.award);
  const auto [first, last] = keepers().equal_range(name);
  for (auto keeper = first; keeper != last; ++keeper) {
    if (const Outcome no = keeper->second(request, *offer, count)) return no;
  }
  request.announce(Act::BoughtGoods, count, offer->id);
  for (const AwardEntry& goods : deal.award) {
    if (bringAlloys(request.tables(), goods)) request.announce(Act::BoughtAlloy);
  }
  return done;
}

const Feature offers{{"offer.buy", buy}};

}  // namespace

ShopKeeper::ShopKeeper(const char* shop, Sold sold) {
  keepers().emplace(shop, sold);
}
