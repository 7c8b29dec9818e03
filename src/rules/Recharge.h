#pragma once

#include <map>
#include <set>
#include <string>

#include "rules/Ladder.h"

constexpr int64_t diamondsPerYuan = 10;

// What is sold for real money, a row of a payment catalogue: diamonds, some with a month card.
struct Product {
  std::string id;  // at the store
  int place = 0;   // in the list
  int yuan = 0;
  int64_t diamonds = 0;
  int64_t firstExtra = 0;  // diamonds more when it is bought for the first time
  std::string description;
  int card = 0;  // the month card that it activates, 0 for none
  int days = 0;
  std::string ribbon;
  int badge = 0;
  std::string picture;

  static constexpr auto order = &Product::place;
  static Product read(const Record& record);
};

// Each build of the game sells from a catalogue of its own.
const Table<Product>& catalogue(const Tables& tables);
// Whether it is the one of the app stores.
bool isStoreBuild();
// The product that activates a month card there.
const Product& productOfCard(const Tables& tables, int card);
// In any build's; null if there is none.
const Product* findProduct(const Tables& tables, const std::string& id);

struct Recharges {
  static constexpr const char* section = "recharge";

  int64_t diamonds = 0;          // ever bought, without extras: the VIP level follows from them
  std::set<std::string> bought;  // products
  std::map<int, Time> cards;     // until when each month card runs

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

int daysLeft(const Player& player, int card, Time now);  // with today
// A card that still runs is prolonged.
void activate(Recharges& recharges, int card, int days, Time now);

constexpr Refusal storeClosed{2920};
constexpr Refusal orderUnknown{2921};
