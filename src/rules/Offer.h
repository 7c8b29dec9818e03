#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "rules/AwardEntry.h"
#include "rules/EachRun.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Tables;
class TimedEvent;

// How long a purchase counts towards an offer's limit.
enum class Renewal { Never, Daily, Monthly, EachRun };

// One thing on sale, as this player finds it.
struct Offer {
  int id = 0;
  AwardList award;
  AwardList price;       // resources, items, fragments or alloys
  std::string name;      // empty: what the award is called
  std::string effect;    // what it does, where its tip alone would tell
  int64_t oldPrice = 0;  // shown beside the price
  int group = 0;         // the tab under which it is shown
  int level = 0;         // lowest commander level that may buy it
  int vip = 0;           // lowest VIP level
  // Set where the shop's own rules forbid it, such as a place in a ranking.
  std::optional<Refusal> closed = {};
  int most = 0;  // purchases until `renewal`, with a VIP's extra ones; 0: no limit
  Renewal renewal = Renewal::Never;
  std::optional<int64_t> stock = {};  // what is left for all players together, if that is limited

  // How many tenths of the old price are asked, as shops write it: "5", "4.8". Empty where nothing
  // was taken off, or nearly everything.
  std::string tenths() const;
};

// A shop. Each is declared in a file of its feature's rules; the server and the shop dialog find it
// by its name:
//
//   const Shop arenaShop{{.name = "arena_shop", .title = "威望商店"}, [](const ShopVisit& visit) {
//     std::vector<Offer> offers;
//     for (const ArenaGoods& row : visit.tables.of<ArenaGoods>()) {
//       offers.push_back({.id = row.id,
//                         .award = row.award,
//                         .price = {{row.cost, AwardType::Prestige, 0}},
//                         .most = row.limited ? 1 : 0});
//     }
//     return offers;
//   }};
struct ShopVisit {
  const Tables& tables;
  const Player& player;
  Time now = 0;
};

class Shop {
 public:
  struct Terms {
    const char* name = "";
    const char* title = "";
    int hour = 0;                       // when days and months begin
    const TimedEvent* event = nullptr;  // the shop is open only while it runs
  };
  using Offers = std::function<std::vector<Offer>(const ShopVisit&)>;

  Shop(const Terms& terms, Offers offers);
  Shop(const Shop&) = delete;

  const Terms& terms() const { return terms_; }
  // They come in the order in which they are shown.
  std::vector<Offer> offers(const ShopVisit& visit) const;
  std::optional<Offer> offer(const ShopVisit& visit, int id) const;

  static const Shop* find(std::string_view name);
  static const std::vector<const Shop*>& all();

 private:
  Terms terms_;
  Offers offers_;
};

constexpr int64_t mostAtOnce = 999;

constexpr Refusal soldOut{2811};
constexpr Refusal levelTooLow{2812};
constexpr Refusal vipTooLow{2813};
constexpr Refusal priceChanged{2814};
constexpr Refusal outOfStock{2815};  // others have bought the last
constexpr Refusal offerGone{2816};

// How many more the player may buy, as far as the stock reaches; none if there is no limit.
std::optional<int64_t> leftOf(const ShopVisit& visit, const Shop& shop, const Offer& offer);

// Price and goods of a purchase, and why it is refused, if it is.
struct Quote {
  AwardList price;
  AwardList award;
  std::optional<Refusal> refusal;
};
Quote quote(const ShopVisit& visit, const Shop& shop, const Offer& offer, int64_t count);

// What a player has bought of limited offers.
struct Purchases {
  static constexpr const char* section = "purchases";

  struct OfOffer {
    Period run = 0;  // or month; of daily offers, the day in games of earlier versions
    Time last = 0;   // of daily offers
    int64_t count = 0;
    void fields(auto& f) { f("since", run), f("last", last), f("count", count); }
  };
  std::map<std::string, std::map<int, EachRun<OfOffer>>> shops;
  void fields(auto& f) { f("shops", shops); }
};
extern template struct SectionOf<Purchases>;

void countPurchase(Player& player, const ShopVisit& visit, const Shop& shop, const Offer& offer,
                   int64_t count);
