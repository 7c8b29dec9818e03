#pragma once

#include <optional>
#include <string>

#include "rules/AwardEntry.h"
#include "rules/Ids.h"
#include "rules/QualityType.h"
#include "rules/Refusal.h"
#include "rules/data/Table.h"

class Player;
class Random;
class Record;
class Tables;

// What using an item does.
enum class ItemEffect : int {
  None = 0,
  Awards = 1,     // gives the item's own awards
  CrossPack = 2,  // the same, and welfare for the whole server
  Fragment = 13,  // gives a fragment of equipment of the quality `argument`
  Bundle = 14,    // opens the bundle `argument`
  Choice = 15,    // gives what the player chooses of the bundle `argument`
  Material = 18,  // gives `argument` of advance material
};

// Silver and technology books with `id` 1 grow with the commander: this is the factor at a level.
constexpr int64_t growthOf(AwardType type, int id, int level) {
  if (id != 1) return 1;
  if (type == AwardType::Silver) return level;
  return type == AwardType::TechBook && level > 4 ? level / 4 : 1;
}

// A row of `props`.
struct ItemModel {
  static constexpr const char* table = "props";

  ItemId id{};
  std::string name;
  std::string description;
  QualityType quality{};
  int64_t price = 0;
  bool sellable = false;
  std::string whyNotSold;  // shown when the player asks for it all the same
  bool usable = false;
  std::string whyNotUsed;
  int64_t maxUse = 0;  // most that can be used at once
  bool opensByItself = false;
  ItemEffect effect{};
  int argument = 0;
  AwardList awards;

  static ItemModel read(const Record& record);
};
extern template class Table<ItemModel>;

// What an item may hold, a row of `random_item_award`: all of `awards`, or one of `drawn`.
struct BundleModel {
  static constexpr const char* table = "random_item_award";

  int id = 0;
  AwardList awards;
  AwardList drawn;  // an amount of 0 stands for a random one from `least` to `most`
  int64_t least = 0;
  int64_t most = 0;

  static BundleModel read(const Record& record);
};

constexpr ItemId beefCan{10};  // restores energy

constexpr Refusal notUsable{1401};
constexpr Refusal notSellable{1402};
constexpr Refusal tooManyAtOnce{1403};
constexpr Refusal noAwardChosen{1404};

std::optional<Refusal> whyNotUse(const Player& player, const ItemModel& item, int64_t count);
std::optional<Refusal> whyNotSell(const Player& player, const ItemModel& item, int64_t count);

// The most that the player can use at once.
int64_t mostToUse(const Player& player, const ItemModel& item);

// What may come out of an item, for the player to see beforehand.
struct ItemContent {
  AwardList certain;  // always given
  AwardList oneOf;    // one of these comes with them; its amount may lie between `least` and `most`
  int64_t least = 0;
  int64_t most = 0;
};
ItemContent contentOf(const Tables& tables, const ItemModel& item);
// What the player may choose from; empty for all other items.
AwardList choiceOf(const Tables& tables, const ItemModel& item);

AwardList openBundle(const BundleModel& bundle, Random& random);
// What one of this item gives. Those that let the player choose give nothing by themselves.
AwardList openItem(const Tables& tables, const ItemModel& item, Random& random);
