/*
 * Turns a rare mine's number and holding time into silver. Rows of owners are grouped by band into
 * numbered areas; a mine's number gives its area, the area's band gives its output, and the cap
 * and the earnings follow from that. Nothing is stored here, so each call builds the areas anew
 * from the tables.
 */
#include "rules/mine/RareMine.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "rules/Commander.h"
#include "rules/TextValues.h"

namespace {

constexpr int64_t minutelyPerLevel = 20;  // a minute, for each level of the area's band

const TextValue rareMineTexts[] = {{"rare_mine_energy", attackEnergy},
                                   {"rare_mines", rareMinesPerDay},
                                   {"rare_mine_hours", longestHold / hours(1)}};

}  // namespace

MineOwner MineOwner::read(const Record& record) {
  return {.id = record.id(),
          .name = record.text("checkpoint_name"),
          .level = record.integer("checkpoint_level"),
          .band = record.integer("level"),
          .grade = record.integer("product_quality"),
          .head = record.integer("checkpoint_img_id"),
          .defenders = readEnemySlots(record)};
}

std::vector<MineArea> mineAreas(const Tables& tables) {
  // The map sorts the bands, so areas are numbered from the lowest band up. A new band between two
  // others would shift the numbers of all mines above it.
  std::map<int, std::vector<const MineOwner*>> bands;
  for (const MineOwner& owner : tables.of<MineOwner>()) bands[owner.band].push_back(&owner);
  std::vector<MineArea> areas;
  for (auto& [band, owners] : bands) {
    areas.push_back({static_cast<int>(areas.size()) + 1, band, std::move(owners)});
  }
  return areas;
}

int areaFor(const Tables& tables, int commanderLevel) {
  // Relies on the areas rising by band: the last one not above the commander wins. Below the first
  // band it stays area 1.
  int number = 1;
  for (const MineArea& area : mineAreas(tables)) {
    if (area.band <= commanderLevel) number = area.number;
  }
  return number;
}

bool isRich(int mine) {
  return placeOf(mine) % 3 == 2;  // the middle ones
}

int64_t rareOutput(const Tables& tables, int mine) {
  const int band = mineAreas(tables).at(static_cast<size_t>(areaOf(mine) - 1)).band;
  // For band 10 an ordinary mine yields 20 * 10 * 4 / 4 = 200 a minute, a rich one 250.
  return minutelyPerLevel * band * (isRich(mine) ? 5 : 4) / 4;
}

int64_t rareCap(const Tables& tables, int mine) {
  return minutesToFull * rareOutput(tables, mine);
}

int64_t rareEarnings(const Tables& tables, int mine, Time since, Time now) {
  // Earnings stop after 90 minutes although a mine may be held for longer, and a `since` after
  // `now` counts as nothing.
  const Time passed = std::clamp<Time>(now - since, 0, minutes(minutesToFull));
  return rareOutput(tables, mine) * passed / minutes(1);
}

AwardList MineEvent::gain(int64_t earned) const {
  if (silver == 0) return award;
  // The factor tells what the whole comes to.
  const auto more = static_cast<int64_t>(std::llround((silver - 1) * static_cast<double>(earned)));
  return {{more, AwardType::Silver, 0}};
}

MineEvent MineEvent::read(const Record& record) {
  return {.id = record.id(),
          .name = record.text("event_name"),
          .weight = record.integer("weight"),
          .silver = record.real("silver_coefficient"),
          .award = record.awards("award"),
          .holderText = record.text("description"),
          .raiderText = record.text("description_1")};
}

std::optional<Refusal> whyNotOccupy(const Player& player, Time now) {
  const auto& mine = player.get<Mine>();
  if (mine.rareMine) return holdsRareMine;
  if (mine.rareTaken.today(now) >= rareMinesPerDay) return noRareMinesToday;
  return whyNotPay(player, AwardType::Energy, attackEnergy, now);
}
