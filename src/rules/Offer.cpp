/*
 * Keeps the list of all shops, works out what a player may still buy, and counts what was bought.
 * Shops enter the list as they are constructed and are then found by name. For a purchase, an
 * offer from Shop::offer goes to quote, which gives price, goods and any refusal; countPurchase
 * then records it, and leftOf subtracts that count from the limit next time. Limits by month or
 * event run are told apart by a period, daily ones by the time of the last purchase.
 */
#include "rules/Offer.h"

#include <algorithm>
#include <stdexcept>

#include "rules/Holdings.h"
#include "rules/Registration.h"
#include "rules/TimedEvent.h"

template struct SectionOf<Purchases>;

namespace {

// A static inside the function exists as soon as the first shop asks for it, whatever the order in
// which the global shops of different files are constructed.
auto& shops() {
  static std::vector<const Shop*> all;
  return all;
}

const EachRun<Purchases::OfOffer>& purchasesOf(const Player& player, const Shop& shop,
                                               const Offer& offer) {
  // Stands for an offer never bought, so that reading adds nothing to the player's data.
  static const EachRun<Purchases::OfOffer> none;
  const auto& shops = player.get<Purchases>().shops;
  const auto ofShop = shops.find(shop.terms().name);
  if (ofShop == shops.end()) return none;
  const auto bought = ofShop->second.find(offer.id);
  return bought == ofShop->second.end() ? none : bought->second;
}

// The month or run whose purchases count now; 0 for other offers, none while the shop is closed.
std::optional<Period> periodOf(const ShopVisit& visit, const Shop& shop, const Offer& offer) {
  const auto& [name, title, hour, event] = shop.terms();
  const auto run = event ? event->run(visit.tables, visit.player, visit.now) : std::nullopt;
  if (event && !run) return std::nullopt;
  switch (offer.renewal) {
    case Renewal::Monthly:
      return startOfMonth(visit.now, hour);
    case Renewal::EachRun:
      // Throws if an offer is renewed with each run but its shop has no event.
      return run.value().start;
    case Renewal::Daily:
    case Renewal::Never:
      break;
  }
  return 0;
}

int64_t boughtOf(const ShopVisit& visit, const Shop& shop, const Offer& offer, Period period) {
  const auto& bought = purchasesOf(visit.player, shop, offer);
  if (offer.renewal != Renewal::Daily) return bought.in(period).count;
  // The day of a daily offer may be held in either field; the later one counts.
  const Time last = std::max<Time>(bought.last, bought.run);
  return wasToday(last, visit.now, shop.terms().hour) ? bought.count : 0;
}

AwardList times(const AwardList& one, int64_t count) {
  AwardList all;
  add(all, one);
  for (AwardEntry& entry : all) entry.num *= count;
  return all;
}

}  // namespace

std::string Offer::tenths() const {
  if (oldPrice <= 0 || price.size() != 1) return "";
  // Rounds to the nearest hundredth: 2 instead of 3 gives (200 + 1) / 3 = 67, so "6.7". 199
  // instead of 200 rounds to 100 and shows nothing.
  const int64_t hundredths = (price.front().num * 100 + oldPrice / 2) / oldPrice;
  if (hundredths < 5 || hundredths >= 100) return "";
  const std::string part = hundredths % 10 ? "." + std::to_string(hundredths % 10) : "";
  return std::to_string(hundredths / 10) + part;
}

Shop::Shop(const Terms& terms, Offers offers) : terms_(terms), offers_(std::move(offers)) {
  if (find(terms.name)) throw std::logic_error(std::string("two shops are called ") + terms.name);
  // The list holds the address of this object and the shop never takes itself out, so it must
  // outlive every use of the list.
  insertSorted(shops(), this, [](auto* shop) { return std::string_view(shop->terms().name); });
}

std::vector<Offer> Shop::offers(const ShopVisit& visit) const {
  auto offers = offers_(visit);
  if (terms_.event && !terms_.event->run(visit.tables, visit.player, visit.now)) {
    // The goods stay visible after the event, but this reason replaces any that the shop itself
    // gave.
    for (Offer& offer : offers) offer.closed = eventOver;
  }
  return offers;
}

std::optional<Offer> Shop::offer(const ShopVisit& visit, int id) const {
  for (Offer& offer : offers(visit)) {
    if (offer.id == id) return std::move(offer);
  }
  return std::nullopt;
}

const Shop* Shop::find(std::string_view name) {
  const auto shop = std::find_if(shops().begin(), shops().end(),
                                 [&](const Shop* shop) { return shop->terms().name == name; });
  return shop == shops().end() ? nullptr : *shop;
}

const std::vector<const Shop*>& Shop::all() {
  return shops();
}

std::optional<int64_t> leftOf(const ShopVisit& visit, const Shop& shop, const Offer& offer) {
  if (!offer.most) return offer.stock;
  const auto period = periodOf(visit, shop, offer);
  // A limited offer of a shop whose event is not running has nothing left.
  if (!period) return 0;
  const int64_t own = offer.most - boughtOf(visit, shop, offer, *period);
  // The limit may have fallen below what was already bought, hence the 0. With a limit of 5, 3
  // bought and a stock of 1, the result is 1.
  return std::max<int64_t>(0, std::min(own, offer.stock.value_or(own)));
}

Quote quote(const ShopVisit& visit, const Shop& shop, const Offer& offer, int64_t count) {
  // Comes before the multiplication, so that count stays between 1 and mostAtOnce there. Price and
  // award are empty in this refusal alone.
  if (count < 1 || count > mostAtOnce) return {.refusal = notUnderstood};
  Quote quote{times(offer.price, count), times(offer.award, count)};
  const auto& commander = visit.player.get<Commander>();
  const auto left = leftOf(visit, shop, offer);
  if (commander.level < offer.level) {
    quote.refusal = levelTooLow;
  } else if (commander.vip < offer.vip) {
    quote.refusal = vipTooLow;
  } else if (offer.closed) {
    quote.refusal = offer.closed;
  } else if (offer.stock && *offer.stock < count) {
    quote.refusal = outOfStock;
  } else if (left && *left < count) {
    quote.refusal = soldOut;
  } else {
    quote.refusal = whyNotPay(visit.player, quote.price, visit.now);
  }
  return quote;
}

// Both arguments must mean the same player: the old count is read through the visit, the new one
// written to `player`. Offers without a limit leave no record.
void countPurchase(Player& player, const ShopVisit& visit, const Shop& shop, const Offer& offer,
                   int64_t count) {
  if (!offer.most) return;
  // Throws if the shop's event is not running, so the purchase must have been found possible at
  // the same time.
  const Period period = periodOf(visit, shop, offer).value();
  const int64_t before = boughtOf(visit, shop, offer, period);
  auto& bought = player.edit<Purchases>().shops[shop.terms().name][offer.id].edit(period);
  // Set rather than added to, because an old daily count may still be stored: after 3 yesterday
  // and 2 today it becomes 2.
  bought.count = before + count;
  if (offer.renewal == Renewal::Daily) bought.last = visit.now;
}
