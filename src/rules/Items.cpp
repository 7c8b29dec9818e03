/*
 * Reads items and bundles from their tables, checks whether a player may use or sell them, and
 * works out what they give. contentOf lists what an item can bring, while openItem draws the
 * actual awards. Nothing here changes the player: the awards are returned, and taking the item and
 * paying them out is left to the caller.
 */
#include "rules/Items.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/EquipKind.h"
#include "rules/Holdings.h"
#include "rules/Random.h"
#include "rules/Shortage.h"
#include "rules/data/Tables.h"

template class Table<ItemModel>;

namespace {

constexpr int64_t mostUsedAtOnce = 999;  // of an item that sets no limit itself

std::optional<Refusal> whyNotTake(const Player& player, ItemId item, int64_t count) {
  const auto& items = player.get<Depot>().items;
  const auto held = items.find(item);
  // Has to be tested by itself: a count of 0 or less would pass the comparison below for an item
  // that is held.
  if (count < 1) return tooManyAtOnce;
  if (held == items.end() || held->second < count) {
    return shortOf(AwardType::Item, static_cast<int>(item));
  }
  return std::nullopt;
}

}  // namespace

ItemModel ItemModel::read(const Record& record) {
  // A limit of 0 or less means that the item sets none.
  const auto maxUse = record.integer<int64_t>("max_use_limit");
  return {
      .id = record.id<ItemId>(),
      .name = record.text("name"),
      .description = record.text("describe"),
      .quality = record.integer<QualityType>("quality"),
      .price = record.integer<int64_t>("price"),
      .sellable = record.integer("sell_limit") > 0,
      .whyNotSold = record.text("not_sell_tips"),
      .usable = record.integer("is_use") == 1,
      .whyNotUsed = record.text("not_use_tips"),
      .maxUse = maxUse > 0 ? maxUse : mostUsedAtOnce,
      .opensByItself = record.integer("auto_open") == 1,
      .effect = record.integer<ItemEffect>("trigger_type"),
      .argument = record.integer("trigger_args"),
      .awards = record.awards("award"),
  };
}

BundleModel BundleModel::read(const Record& record) {
  return {.id = record.id(),
          .awards = record.awards("award"),
          .drawn = record.awards("rand_award"),
          .least = record.integer<int64_t>("min"),
          .most = record.integer<int64_t>("max")};
}

// The limit comes before the stock: with a limit of 10 and 5 held, 12 are too many at once, while
// 8 are a shortage.
std::optional<Refusal> whyNotUse(const Player& player, const ItemModel& item, int64_t count) {
  if (!item.usable) return notUsable;
  if (count > item.maxUse) return tooManyAtOnce;
  return whyNotTake(player, item.id, count);
}

std::optional<Refusal> whyNotSell(const Player& player, const ItemModel& item, int64_t count) {
  if (!item.sellable) return notSellable;
  return whyNotTake(player, item.id, count);
}

// Of 1200 held with a limit of 999, 999. It doesn't ask whether the item is usable; whyNotUse
// does.
int64_t mostToUse(const Player& player, const ItemModel& item) {
  const auto& items = player.get<Depot>().items;
  const auto held = items.find(item.id);
  return held == items.end() ? 0 : std::min(held->second, item.maxUse);
}

ItemContent contentOf(const Tables& tables, const ItemModel& item) {
  switch (item.effect) {
    case ItemEffect::Awards:
    case ItemEffect::CrossPack:
      return {.certain = item.awards};
    // The argument is a quality here: one fragment of any equipment of that quality.
    case ItemEffect::Fragment: {
      ItemContent content;
      for (const auto& equip : tables.of<EquipKind>()) {
        if (equip.quality != QualityType{item.argument}) continue;
        content.oneOf.push_back({1, AwardType::EquipFragment, static_cast<int>(equip.id)});
      }
      return content;
    }
    case ItemEffect::Bundle:
    case ItemEffect::Choice: {
      // For these two effects the argument is the id of a bundle; at() expects the row to exist.
      const auto& bundle = tables.of<BundleModel>().at(item.argument);
      return {bundle.awards, bundle.drawn, bundle.least, bundle.most};
    }
    case ItemEffect::Material:
      // Here the argument is the amount itself.
      return {.certain = {{item.argument, AwardType::AdvanceMaterial, 0}}};
    case ItemEffect::None:
      break;
  }
  return {};
}

// Fragments and bundles have a oneOf list too, but chance picks from it, not the player, so they
// return an empty list.
AwardList choiceOf(const Tables& tables, const ItemModel& item) {
  return item.effect == ItemEffect::Choice ? contentOf(tables, item).oneOf : AwardList{};
}

AwardList openBundle(const BundleModel& bundle, Random& random) {
  AwardList awards = bundle.awards;
  if (!bundle.drawn.empty()) {
    // A copy, so that setting its amount leaves the table's row as it is.
    AwardEntry drawn = random.pick(bundle.drawn);
    // An amount of 0 in the table asks for a random one within the bundle's bounds; another amount
    // is paid as it stands.
    if (drawn.num == 0) drawn.num = random.between(bundle.least, bundle.most);
    awards.push_back(drawn);
  }
  return awards;
}

AwardList openItem(const Tables& tables, const ItemModel& item, Random& random) {
  // Bundles don't go through contentOf, which would leave such an amount at 0.
  if (item.effect == ItemEffect::Bundle) {
    return openBundle(tables.of<BundleModel>().at(item.argument), random);
  }
  // Chance has no say in a choice: choiceOf lists what the player can pick from.
  if (item.effect == ItemEffect::Choice) return {};
  ItemContent content = contentOf(tables, item);
  // Drawn only from a list with something in it; items with fixed awards skip this and return them
  // as they are.
  if (!content.oneOf.empty()) content.certain.push_back(random.pick(content.oneOf));
  return content.certain;
}
