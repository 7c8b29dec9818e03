/*
 * Spends a model player's souls and fragments on the tanks of the formation: better souls are
 * mounted first, the spare ones are then dissolved, and fragments go into the cheapest raises
 * until none can be made.
 */
#include "rules/garage/WarSoul.h"

#include "rules/data/Tables.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

// What costs least, in all tanks of the formation alike.
bool raiseCheapest(Life& life) {
  TankId cheapest{};
  size_t slotOfIt = 0;
  // One more than the fragments held, so that a price must be affordable to count: with 50 held,
  // 50 passes and 51 doesn't. On equal prices the first slot found stays.
  int64_t least = life.has(AwardType::SoulFragment) + 1;
  for (const TankId tank : life.player().get<Garage>().formation) {
    if (tank == TankId{}) continue;
    const SoulSlots slots = soulsOf(life.player(), tank);
    for (size_t slot = 0; slot < slots.size(); ++slot) {
      if (whyNotRaiseSoul(life.tables(), life.player(), tank, slot, life.now())) continue;
      const int64_t price = fragmentsToRaise(life.tables(), slots[slot]);
      if (price < least) least = price, cheapest = tank, slotOfIt = slot;
    }
  }
  return cheapest != TankId{} &&
         life.request("soul.raise", {{"tank", cheapest}, {"slot", slotOfIt}});
}

void care(Life& life) {
  if (!life.isOpen("soul")) return;
  for (const TankId tank : life.player().get<Garage>().formation) {
    for (size_t slot = 0; tank != TankId{} && slot < SoulSlots{}.size(); ++slot) {
      if (life.level() < openLevelOfSlot(slot)) continue;
      if (const int soul = betterSoul(life.tables(), life.player(), tank, slot)) {
        life.request("soul.mount", {{"tank", tank}, {"soul", soul}});
      }
    }
  }
  const SoulCounts spare = spareSouls(life.tables(), life.player());
  if (!spare.empty()) life.request("soul.dissolve", {{"souls", spare}});
  // Each round looks at prices and fragments anew; a refused request ends the loop too.
  while (raiseCheapest(life)) {
  }
}

const Habit souls{"war souls", When::Strengthen, care};

}  // namespace
