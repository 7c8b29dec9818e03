#pragma once

#include <map>
#include <set>
#include <string>

#include "rules/Ladder.h"

constexpr int64_t diamondsPerYuan = 10;

// What is sold for real money, a row of a payment catalogue: diamonds, some with a month card.
struct Product {
  std::string id;  // the store's product id
  int place = 0;   // position in the list
  int yuan = 0;
  int64_t diamonds = 0;
  int64_t firstExtra = 0;  // more diamonds with the first purchase
  std::string description;
  int card = 0;  // month card that it activates, 0 for none
  int days = 0;
  std::string ribbon;
  int badge = 0;
  std::string picture;

  static constexpr auto order = &Product::place;
  static Product read(const Record& record);
};

// Each build of the game sells from a catalogue of its own.
const Table<Product>& catalogue(const Tables& tables);
// Whether this build sells from the app stores' catalogue.
bool isStoreBuild();
// The product of this build that activates a month card.
const Product& productOfCard(const Tables& tables, int card);
// Searches the catalogues of all builds; null if there is none.
const Product* findProduct(const Tables& tables, const std::string& id);

struct Recharges {
  static constexpr const char* section = "recharge";

  int64_t diamonds = 0;           // all ever bought, without extras; they decide the VIP level
  std::set<std::string> bought;   // product ids
  std::map<int, Deadline> cards;  // month cards, and when each ends

  void fields(auto& f) { f("diamonds", diamonds), f("bought", bought), f("cards", cards); }
};

int64_t diamondsFor(const Player& player, const Product& product);

// A row of `month_card`: its supplies can be claimed on each day that it runs.
struct MonthCard {
  static constexpr const char* table = "month_card";

  int id = 0;
  AwardList award;

  static MonthCard read(const Record& record);
};

extern const Ladder<MonthCard> cardSupplies;

int daysLeft(const Player& player, int card, Time now);  // today included
// A card that still runs is prolonged.
void activate(Recharges& recharges, int card, int days, Time now);

constexpr Refusal storeClosed{2920};
constexpr Refusal orderUnknown{2921};
