/*
 * Reads the catalogues of things sold for money, works out the diamonds a purchase brings, and
 * keeps the days of month cards. Each build lists the products of one catalogue, while findProduct
 * searches them all. activate sets a card's end, daysLeft counts towards it, and cardSupplies uses
 * that count to decide whether today's supplies can be claimed.
 */
#include "rules/Recharge.h"

#include <algorithm>

#include "rules/data/Tables.h"

namespace {

constexpr const char* catalogues[] = {"payment/payment_prod", "payment/payment_dev",
                                      "payment/payment_ostrel"};

const Tables::Shared<Product> products{catalogues[0], catalogues[1], catalogues[2]};

const TimedEvent monthCards{"month_card"};  // for its place in the list of events

}  // namespace

const Ladder<MonthCard> cardSupplies{
    {.name = "month_card", .claimable = Claimable::Daily},
    [](const Tables&, const Player& player, const MonthCard& card, Time now) {
      // One step of one is done while the card runs, however many days are left.
      return Progress{daysLeft(player, card.id, now) > 0, 1};
    }};

Product Product::read(const Record& record) {
  return {.id = std::string(record.key()),
          .place = record.integer("index"),
          .yuan = record.integer("cash"),
          .diamonds = record.integer<int64_t>("gem"),
          .firstExtra = record.integer<int64_t>("gemaward"),
          .description = record.text("desc"),
          .card = record.integer("month_card_id"),
          .days = record.integer("month_continue_day"),
          .ribbon = record.text("right_txt"),
          .badge = record.integer("left_icon"),
          .picture = record.text("icon")};
}

const Table<Product>& catalogue(const Tables& tables) {
  // The macro is a string literal that the build defines; the compiler joins it to the folder.
  return tables.of<Product>("payment/" PAYMENT_CATALOGUE);
}

bool isStoreBuild() {
  return std::string_view(PAYMENT_CATALOGUE) == "payment_prod";
}

const Product& productOfCard(const Tables& tables, int card) {
  const auto& products = catalogue(tables);
  return *std::ranges::find(products, card, &Product::card);
}

const Product* findProduct(const Tables& tables, const std::string& id) {
  // An id found in several catalogues gives the product of the first.
  for (const char* name : catalogues) {
    if (const Product* product = tables.of<Product>(name).find(id)) return product;
  }
  return nullptr;
}

int64_t diamondsFor(const Player& player, const Product& product) {
  // Must be asked before the product's id goes into `bought`, or the extra is lost.
  const bool first = !player.get<Recharges>().bought.contains(product.id);
  return product.diamonds + (first ? product.firstExtra : 0);
}

MonthCard MonthCard::read(const Record& record) {
  return {record.id(), record.awards("award")};
}

int daysLeft(const Player& player, int card, Time now) {
  const auto& cards = player.get<Recharges>().cards;
  const auto running = cards.find(card);
  if (running == cards.end() || running->second <= now) return 0;
  // Counts calendar days, not spans of 24 hours: a card ending as day 130 begins has 1 day left
  // throughout day 129.
  return static_cast<int>(dayOf(running->second) - dayOf(now));
}

void activate(Recharges& recharges, int card, int count, Time now) {
  Deadline& end = recharges.cards[card];
  // A card that has run out starts again from the beginning of today, so today is its first full
  // day. One that still runs keeps its end, and the new days are added to that.
  if (end <= now) end = {startOfDay(dayOf(now)), now};
  end.time += days(count);
}
