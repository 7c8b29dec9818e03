/*
 * Derives the VIP level from the diamonds recharged, and defines the ladders for the gift and the
 * daily award of a level. Both ladders measure the commander's stored vip against the row's id.
 * The searches for a level go up the table one id at a time through nextVipLevel, so they end at
 * the first gap in the ids.
 */
#include "rules/Vip.h"

#include <sstream>

#include "rules/Commander.h"

namespace {

Progress levelOf(const Player& player, int needed) {
  return {player.get<Commander>().vip, needed};
}

const TimedEvent awards{"vip_award"};  // for its place in the list of events

}  // namespace

const Ladder<VipLevel> vipGifts{{.name = "vip_gift", .redDot = "vip_gift"},
                                [](const Tables&, const Player& player, const VipLevel& row, Time) {
                                  return levelOf(player, row.id);
                                }};
const Ladder<VipDaily> vipDaily{{.name = "vip_daily", .claimable = Claimable::Daily},
                                [](const Tables&, const Player& player, const VipDaily& row, Time) {
                                  return levelOf(player, row.id);
                                }};

VipLevel VipLevel::read(const Record& record) {
  VipLevel level{.id = record.id(),
                 .recharged = record.integer<int64_t>("recharged"),
                 .moreAttempts = record.integer("more_attempts")};
  std::istringstream lines(record.text("privileges"));
  // One privilege per line of the text; an empty text gives an empty list.
  for (std::string line; std::getline(lines, line);) level.privileges.push_back(line);
  level.award = record.awards("gift");
  return level;
}

VipDaily VipDaily::read(const Record& record) {
  return {record.id(), record.awards("daily_award")};
}

bool VipDaily::isFor(const Player& player) const {
  // Only the row of the present level fits, not the lower ones, and level 0 has none.
  return id > 0 && id == player.get<Commander>().vip;
}

const VipLevel& vipLevelFor(const Tables& tables, int64_t recharged) {
  const VipLevel* reached = &tables.of<VipLevel>().at(0);
  // Row 0 must exist and is the result below the first threshold. If levels 1 and 2 need 100 and
  // 500, 300 diamonds stop at level 1. Thresholds must rise with the level, as the first one not
  // met ends the search.
  while (const VipLevel* next = nextVipLevel(tables, reached->id)) {
    if (next->recharged > recharged) break;
    reached = next;
  }
  return *reached;
}

const VipLevel* nextVipLevel(const Tables& tables, int level) {
  return tables.of<VipLevel>().find(level + 1);
}

const VipLevel* nextVipWithMore(const Tables& tables, int level,
                                const std::function<int(int level)>& amount) {
  const VipLevel* next = nextVipLevel(tables, level);
  while (next && amount(next->id) <= amount(level)) next = nextVipLevel(tables, next->id);
  return next;
}

int attemptsForSale(const Tables& tables, int vip, int free) {
  // Adding 50 rounds to the nearest whole attempt, halves upwards: 5 free ones at 50 per cent give
  // (250 + 50) / 100 = 3.
  return (free * tables.of<VipLevel>().at(vip).moreAttempts + 50) / 100;
}
