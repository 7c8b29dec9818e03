/*
 * Answers how much a player holds of a thing, whichever section keeps it. amountOf covers what a
 * price can ask for; countOf adds tanks, equipment, crew and war souls, and leaves the rest to
 * amountOf. whyNotPay compares each part of a price with amountOf.
 */
#include "rules/Holdings.h"

#include <algorithm>
#include <stdexcept>

#include "rules/Shortage.h"

template struct SectionOf<Garage>;
template struct SectionOf<Depot>;
template struct SectionOf<Armoury>;
template struct SectionOf<Barracks>;
template struct SectionOf<WarSouls>;

namespace {

template <class Key>
int64_t amountIn(const std::map<Key, int64_t>& held, int id) {
  // Looks up without adding an entry; what was never held counts as 0.
  const auto found = held.find(Key(id));
  return found == held.end() ? 0 : found->second;
}

}  // namespace

int64_t amountOf(const Player& player, AwardType type, int id, Time now) {
  // Resources are told apart by type alone, so the id plays no part.
  if (isResource(type)) return amountOf(player, type, now);
  switch (type) {
    case AwardType::Item:
      return amountIn(player.get<Depot>().items, id);
    case AwardType::EquipFragment:
      return amountIn(player.get<Armoury>().fragments, id);
    case AwardType::AttackAlloy:
    case AwardType::DefenceAlloy:
    case AwardType::HpAlloy: {
      // Alloys are kept by kind and then by level, so here the id is the level.
      const auto& alloys = player.get<Armoury>().alloys;
      const auto kind = alloys.find(type);
      return kind == alloys.end() ? 0 : amountIn(kind->second, id);
    }
    default:
      // A price that names a tank, say, is a mistake in the program or its tables, not a shortage
      // to report to the player.
      throw std::logic_error("single pieces can't be a price");
  }
}

int64_t countOf(const Player& player, const AwardEntry& thing, Time now) {
  const auto amongst = [&](const auto& pieces) {
    // Pieces of one kind count alike, whatever their level and whoever carries them.
    return std::ranges::count_if(
        pieces, [&](const auto& piece) { return static_cast<int>(piece.second.kind) == thing.id; });
  };
  switch (thing.type) {
    case AwardType::Tank: {
      const auto& tanks = player.get<Garage>().tanks;
      const auto tank = tanks.find(TankId{thing.id});
      // The tank itself and its copies: a spare of 2 makes 3.
      return tank == tanks.end() ? 0 : 1 + tank->second.spare;
    }
    case AwardType::Equip:
      return amongst(player.get<Armoury>().pieces);
    case AwardType::Crew:
      return amongst(player.get<Barracks>().crew);
    case AwardType::WarSoul:
      return amountIn(player.get<WarSouls>().souls, thing.id);
    default:
      return amountOf(player, thing.type, thing.id, now);
  }
}

std::optional<Refusal> whyNotPay(const Player& player, const AwardList& price, Time now) {
  for (const auto& [num, type, id] : price) {
    // The first part that falls short names the refusal.
    if (amountOf(player, type, id, now) < num) return shortOf(type, id);
  }
  return std::nullopt;
}
