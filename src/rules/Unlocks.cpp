/*
 * Reads the table of features and answers which are open at a commander level, which are still to
 * come and which a rise has just opened. Lookups go by the feature's key or by its screen, and
 * both scan the table and return pointers or references to its rows, so the results are valid only
 * as long as the tables are. isOpen and whyClosed build on the lookup by key.
 */
#include "rules/Unlocks.h"

#include <utility>

#include "rules/Commander.h"
#include "rules/data/Tables.h"

namespace {

// Of these the table doesn't name the screen.
constexpr std::pair<std::string_view, ModuleType> screensByName[] = {
    {"passenger", ModuleType::Crew},
    {"legion", ModuleType::Legion},
    {"legion_escort", ModuleType::LegionEscort},
    {"alloy", ModuleType::Alloy},
    {"gold_bunker", ModuleType::GoldBunker},
    {"soul_road", ModuleType::SoulRoad},
    {"group_battles", ModuleType::GroupBattle},
    {"interservice", ModuleType::CrossServer},
    {"warfarejigsaws", ModuleType::WarPicture},
    {"gunner_train", ModuleType::GunnerTraining},
    {"inspection", ModuleType::Inspection},
    {"military_rank", ModuleType::MilitaryRank},
    {"reward", ModuleType::Missions},
};

// The list of names comes first; view_id is read only for a feature that isn't in it.
ModuleType screenOf(const Record& r) {
  const std::string feature = r.text("e_name");
  for (const auto& [name, screen] : screensByName) {
    if (name == feature) return screen;
  }
  return r.integer<ModuleType>("view_id");
}

}  // namespace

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
          .view = screenOf(r),
          .offered = r.integer<bool>("is_open")};
}

int Unlock::approach(int commanderLevel) const {
  // The higher step is tested first. With approach levels 10 and 15, level 12 gives 1 and level 15
  // gives 2; a step missing from the row is never reached.
  if (approach2 && commanderLevel >= *approach2) return 2;
  return approach1 && commanderLevel >= *approach1 ? 1 : 0;
}

const Unlock& unlockOf(const Tables& tables, std::string_view feature) {
  for (const Unlock& unlock : tables.of<Unlock>()) {
    if (unlock.feature == feature) return unlock;
  }
  // An unknown key is an error in the data or the caller, not a closed feature, so callers get a
  // reference and needn't test for null.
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
  // This screen opens together with the legion and is answered before the search by view.
  if (module == ModuleType::LegionWar) return &unlockOf(tables, "legion");
  for (const Unlock& unlock : tables.of<Unlock>()) {
    // If several rows share a screen, the first in the table's order decides.
    if (unlock.view == module) return &unlock;
  }
  return nullptr;
}

std::vector<const Unlock*> unlocksToCome(const Tables& tables, int commanderLevel) {
  std::vector<const Unlock*> unlocks;
  for (const Unlock& unlock : tables.of<Unlock>()) {
    // Features that aren't offered or have no rank are left out, even though their level may still
    // lie ahead.
    if (unlock.offered && unlock.rank && unlock.level > commanderLevel) unlocks.push_back(&unlock);
  }
  return unlocks;
}

std::vector<const Unlock*> unlockedBetween(const Tables& tables, int oldLevel, int newLevel) {
  std::vector<const Unlock*> unlocks = unlocksToCome(tables, oldLevel);
  // Begins with what was closed at the old level and drops what still is: a rise from 10 to 12
  // leaves the features of levels 11 and 12. Erasing keeps the order of the rest.
  std::erase_if(unlocks, [&](const Unlock* unlock) { return unlock->level > newLevel; });
  return unlocks;
}
