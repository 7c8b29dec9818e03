/*
 * Subtracts one entry of a price from the section of the player's data that holds its type.
 */
#include "rules/Payment.h"

#include "rules/Holdings.h"

namespace {

template <class Key>
void takeFrom(std::map<Key, int64_t>& held, Key what, int64_t count) {
  // Used-up things lose their entry, so none stays behind with a count of 0.
  if ((held[what] -= count) == 0) held.erase(what);
}

}  // namespace

void take(Player& player, const AwardEntry& price, Time now) {
  const auto& [num, type, id] = price;
  if (type == AwardType::Energy) {
    changeEnergy(player.edit<Commander>(), -num, now);
  } else if (isResource(type)) {
    player.edit<Commander>().resources[type] -= num;
  } else if (type == AwardType::Item) {
    takeFrom(player.edit<Depot>().items, ItemId{id}, num);
  } else if (type == AwardType::EquipFragment) {
    // Whatever type none of these branches names is taken from the alloys, by type and then id.
    takeFrom(player.edit<Armoury>().fragments, EquipId{id}, num);
  } else {
    takeFrom(player.edit<Armoury>().alloys[type], id, num);
  }
}
