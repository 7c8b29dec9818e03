#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "rules/AwardEntry.h"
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
  AwardList award;       // of one purchase
  AwardList price;       // of one purchase; resources, items, fragments and alloys can be asked for
  std::string name;      // empty: what the award is called
  int64_t oldPrice = 0;  // that is shown beside the price
  int group = 0;         // shown apart from others, under a tab
  int level = 0;         // of the commander, from which it is sold
  int vip = 0;
  std::optional<Refusal> closed = {};  // by a rule of the shop's own, such as a place in a ranking
  int most = 0;                        // purchases, with those that a VIP has more; 0: no limit
  Renewal renewal = Renewal::Never;

  // How many tenths of the old price are asked, as shops write it: "5", "4.8". Empty where nothing
  // was taken off, or nearly everything.
  std::string tenths() const;
};

// Whatever sells something for something. Its feature makes one, in a file of rules, and the
// server and the shop dialog find it by its name:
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
    int hour = 0;                       // at which days and months turn
    const TimedEvent* event = nullptr;  // it is open while this runs
  };
  using Offers = std::function<std::vector<Offer>(const ShopVisit&)>;

  Shop(const Terms& terms, Offers offers);
  Shop(const Shop&) = delete;

  const Terms& terms() const { return terms_; }
  // In the order in which they are shown.
  std::vector<Offer> offers(const ShopVisit& visit) const { return offers_(visit); }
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

// How many more the player may buy; none if there is no limit.
std::optional<int64_t> leftOf(const ShopVisit& visit, const Shop& shop, const Offer& offer);

// What so many cost and bring, and why the player can't have them.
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
    Time since = 0;  // the start of the day, month or run in which it counts
    int64_t count = 0;
    void fields(auto& f) { f("since", since), f("count", count); }
  };
  std::map<std::string, std::map<int, OfOffer>> shops;
  void fields(auto& f) { f("shops", shops); }
};
extern template struct SectionOf<Purchases>;

void countPurchase(Player& player, const ShopVisit& visit, const Shop& shop, const Offer& offer,
                   int64_t count);
