#pragma once

#include <map>
#include <optional>

#include "rules/Attributes.h"
#include "rules/Holdings.h"
#include "rules/garage/SoulKind.h"

class Player;
class Tables;

// Each tank has a slot for each line of war souls. A soul rises by fragments; after its tenth level
// it becomes the next better one of its line, and an empty slot begins with the least.

constexpr int soulLevels = 10;  // of each quality

constexpr size_t slotOf(const SoulKind& soul) {
  return static_cast<size_t>(soul.type) - 1;
}
// From which commander level on a slot is open.
int openLevelOfSlot(size_t slot);

Attributes attributesOf(const SoulKind& soul, int level);
Attributes soulBonus(const Tables& tables, const Player& player, TankId tank);

SoulSlots soulsOf(const Player& player, TankId tank);
// What a slot holds after the next step; a kind of 0 at the very top.
MountedSoul nextSoul(const Tables& tables, size_t slot, const MountedSoul& soul);
int64_t fragmentsToRaise(const Tables& tables, const MountedSoul& soul);
// What comes back when a soul leaves its tank.
int64_t fragmentsIn(const Tables& tables, const MountedSoul& soul);

// The row of the soul in store that would do more than the one in a slot; 0 for none.
int betterSoul(const Tables& tables, const Player& player, TankId tank, size_t slot);

// Half of the fragments that such a soul is made from, for one in store.
int64_t fragmentsFor(const Tables& tables, const SoulKind& soul);
using SoulCounts = std::map<int, int64_t>;  // by row
// Souls in store that would make no tank of the formation stronger.
SoulCounts spareSouls(const Tables& tables, const Player& player);

constexpr Refusal soulNotOwned{1322};
constexpr Refusal soulSlotClosed{3311};
constexpr Refusal soulAtItsTop{3312};
std::optional<Refusal> whyNotMountSoul(const Tables& tables, const Player& player, TankId tank,
                                       int soul);
std::optional<Refusal> whyNotDissolveSouls(const Player& player, const SoulCounts& souls);
std::optional<Refusal> whyNotRaiseSoul(const Tables& tables, const Player& player, TankId tank,
                                       size_t slot, Time now);
