#include "rules/garage/WarSoul.h"

#include <algorithm>
#include <array>

#include "rules/Commander.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"
#include "rules/garage/TankStrength.h"

template class Table<SoulKind>;

namespace {

constexpr std::array slotLevels = {60, 60, 60, 70, 80, 90, 100, 110};
constexpr int64_t growthPerLevel = 80;     // thousandths of a soul's amount with each level
constexpr int64_t fragmentsPerLevel = 20;  // fragments for each quality and level

const TextValue soulTexts[] = {{"soul_slots", slotLevels.size()}, {"soul_levels", soulLevels}};

// The least soul of a slot's line.
const SoulKind& firstOf(const Tables& tables, size_t slot) {
  for (const SoulKind& soul : tables.of<SoulKind>()) {
    if (slotOf(soul) == slot && soul.quality == QualityType::White) return soul;
  }
  throw DataError("no war soul fits slot " + std::to_string(slot + 1));
}

const SoulKind* betterOf(const Tables& tables, const SoulKind& soul) {
  const SoulKind* next = tables.of<SoulKind>().find(soul.id + 1);
  return next && next->type == soul.type ? next : nullptr;
}

std::optional<Refusal> whyNotUse(const Tables& tables, const Player& player, TankId tank,
                                 size_t slot) {
  const int level = player.get<Commander>().level;
  if (!isOpen(tables, "soul", level)) return featureClosed;
  if (!player.get<Garage>().tanks.contains(tank)) return tankNotOwned;
  if (slot >= slotLevels.size() || level < openLevelOfSlot(slot)) return soulSlotClosed;
  return std::nullopt;
}

}  // namespace

int openLevelOfSlot(size_t slot) {
  return slotLevels.at(slot);
}

Attributes attributesOf(const SoulKind& soul, int level) {
  return {soul.type, soul.amount * (1000 + growthPerLevel * (level - 1)) / 1000};
}

SoulSlots soulsOf(const Player& player, TankId tank) {
  const auto& mounted = player.get<WarSouls>().mounted;
  const auto slots = mounted.find(tank);
  return slots == mounted.end() ? SoulSlots{} : slots->second;
}

Attributes soulBonus(const Tables& tables, const Player& player, TankId tank) {
  Attributes sum;
  for (const MountedSoul& soul : soulsOf(player, tank)) {
    if (soul.kind != 0) sum += attributesOf(tables.of<SoulKind>().at(soul.kind), soul.level);
  }
  return sum;
}

MountedSoul nextSoul(const Tables& tables, size_t slot, const MountedSoul& soul) {
  if (soul.kind == 0) return {firstOf(tables, slot).id, 1};
  if (soul.level < soulLevels) return {soul.kind, soul.level + 1};
  const SoulKind* better = betterOf(tables, tables.of<SoulKind>().at(soul.kind));
  return better ? MountedSoul{better->id, 1} : MountedSoul{};
}

int64_t fragmentsToRaise(const Tables& tables, const MountedSoul& soul) {
  if (soul.kind == 0) return fragmentsPerLevel;
  return fragmentsPerLevel * static_cast<int64_t>(tables.of<SoulKind>().at(soul.kind).quality) *
         soul.level;
}

int64_t fragmentsIn(const Tables& tables, const MountedSoul& soul) {
  int64_t sum = 0;
  for (int level = 1; level < soul.level; ++level) {
    sum += fragmentsToRaise(tables, {soul.kind, level});
  }
  return sum;
}

int betterSoul(const Tables& tables, const Player& player, TankId tank, size_t slot) {
  const auto powerOf = [&](int kind, int level) {
    return attributesOf(tables.of<SoulKind>().at(kind), level)[AttributeType(slot + 1)];
  };
  const MountedSoul mounted = soulsOf(player, tank).at(slot);
  int64_t most = mounted.kind ? powerOf(mounted.kind, mounted.level) : 0;
  int best = 0;
  for (const auto& [kind, count] : player.get<WarSouls>().souls) {
    if (count <= 0 || slotOf(tables.of<SoulKind>().at(kind)) != slot) continue;
    if (powerOf(kind, 1) <= most) continue;
    most = powerOf(kind, 1);
    best = kind;
  }
  return best;
}

std::optional<Refusal> whyNotMountSoul(const Tables& tables, const Player& player, TankId tank,
                                       int id) {
  const SoulKind* soul = tables.of<SoulKind>().find(id);
  const auto& souls = player.get<WarSouls>().souls;
  const auto held = souls.find(id);
  if (!soul || held == souls.end() || held->second <= 0) return soulNotOwned;
  return whyNotUse(tables, player, tank, slotOf(*soul));
}

std::optional<Refusal> whyNotRaiseSoul(const Tables& tables, const Player& player, TankId tank,
                                       size_t slot, Time now) {
  if (const auto no = whyNotUse(tables, player, tank, slot)) return no;
  const MountedSoul soul = soulsOf(player, tank)[slot];
  if (nextSoul(tables, slot, soul).kind == 0) return soulAtItsTop;
  return whyNotPay(player, AwardType::SoulFragment, fragmentsToRaise(tables, soul), now);
}

int64_t fragmentsFor(const Tables& tables, const SoulKind& soul) {
  int64_t sum = 0;
  for (MountedSoul made; made.kind != soul.id; made = nextSoul(tables, slotOf(soul), made)) {
    sum += fragmentsToRaise(tables, made);
  }
  return sum / 2;
}

SoulCounts spareSouls(const Tables& tables, const Player& player) {
  SoulCounts spare;
  for (const auto& [kind, count] : player.get<WarSouls>().souls) {
    const SoulKind& soul = tables.of<SoulKind>().at(kind);
    const int64_t amount = soul.amount;
    const auto wants = [&](TankId tank) {
      if (tank == TankId{}) return false;
      const MountedSoul own = soulsOf(player, tank)[slotOf(soul)];
      return own.kind == 0 ||
             attributesOf(tables.of<SoulKind>().at(own.kind), own.level)[soul.type] < amount;
    };
    const int64_t wanted = std::ranges::count_if(player.get<Garage>().formation, wants);
    if (count > wanted) spare[kind] = count - wanted;
  }
  return spare;
}

std::optional<Refusal> whyNotDissolveSouls(const Player& player, const SoulCounts& souls) {
  const auto& owned = player.get<WarSouls>().souls;
  for (const auto& [kind, count] : souls) {
    const auto held = owned.find(kind);
    if (count <= 0 || held == owned.end() || held->second < count) return soulNotOwned;
  }
  return souls.empty() ? std::optional(soulNotOwned) : std::nullopt;
}
