#include "rules/Unlocks.h"

#include "rules/Commander.h"
#include "rules/data/Tables.h"

Unlock Unlock::read(const Record& r) {
  return {.id = r.id(),
          .feature = r.text("e_name"),
          .name = r.text("note"),
          .introduction = r.text("introduce"),
          .introduction2 = r.text("introduce2"),
          .level = r.integer("open_level"),
          .approach1 = r.findInteger("open_level1"),
          .approach2 = r.findInteger("open_level2"),
          .rank = r.findInteger("rank"),
          .view = r.integer<ModuleType>("view_id"),
          .offered = r.integer<bool>("is_open")};
}

int Unlock::approach(int commanderLevel) const {
  if (approach2 && commanderLevel >= *approach2) return 2;
  return approach1 && commanderLevel >= *approach1 ? 1 : 0;
}

const Unlock& unlockOf(const Tables& tables, std::string_view feature) {
  for (const Unlock& unlock : tables.of<Unlock>()) {
    if (unlock.feature == feature) return unlock;
  }
  throw DataError("gongneng_open has no feature " + std::string(feature));
}

bool isOpen(const Tables& tables, std::string_view feature, int commanderLevel) {
  return unlockOf(tables, feature).isOpen(commanderLevel);
}

std::optional<Refusal> whyClosed(const Tables& tables, std::string_view feature,
                                 const Player& player) {
  const bool open = isOpen(tables, feature, player.get<Commander>().level);
  return open ? std::nullopt : std::optional(featureClosed);
}

const Unlock* unlockOf(const Tables& tables, ModuleType module) {
  // Of these the table doesn't name the screen.
  static constexpr std::pair<ModuleType, std::string_view> unnamed[] = {
      {ModuleType::Crew, "passenger"},
      {ModuleType::Legion, "legion"},
      {ModuleType::LegionWar, "legion"},
      {ModuleType::LegionEscort, "legion_escort"},
      {ModuleType::Alloy, "alloy"},
      {ModuleType::GoldBunker, "gold_bunker"},
      {ModuleType::SoulRoad, "soul_road"},
      {ModuleType::GroupBattle, "group_battles"},
      {ModuleType::CrossServer, "interservice"},
      {ModuleType::WarPicture, "warfarejigsaws"},
      {ModuleType::GunnerTraining, "gunner_train"},
      {ModuleType::Inspection, "inspection"},
      {ModuleType::MilitaryRank, "military_rank"},
      {ModuleType::Missions, "reward"},
  };
  for (const auto& [screen, feature] : unnamed) {
    if (screen == module) return &unlockOf(tables, feature);
  }
  for (const Unlock& unlock : tables.of<Unlock>()) {
    if (unlock.view == module) return &unlock;
  }
  return nullptr;
}

std::vector<const Unlock*> unlocksToCome(const Tables& tables, int commanderLevel) {
  std::vector<const Unlock*> unlocks;
  for (const Unlock& unlock : tables.of<Unlock>()) {
    if (unlock.offered && unlock.rank && unlock.level > commanderLevel) unlocks.push_back(&unlock);
  }
  return unlocks;
}

std::vector<const Unlock*> unlockedBetween(const Tables& tables, int oldLevel, int newLevel) {
  std::vector<const Unlock*> unlocks = unlocksToCome(tables, oldLevel);
  std::erase_if(unlocks, [&](const Unlock* unlock) { return unlock->level > newLevel; });
  return unlocks;
}
