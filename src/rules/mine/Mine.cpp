/*
 * Works out a player's mine on demand: silver that grows with time, drums that are spent on raids
 * and recover, upgrades, and the right to raid. Nothing ticks in the background. The mine stores
 * an amount with the time it was settled, and a number of raids with the time their recovery runs
 * from; the functions derive the present state from these and `now`.
 */
#include "rules/mine/Mine.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"

template struct SectionOf<Mine>;
template struct SectionOf<MineNews>;

namespace {

constexpr int64_t hourlyPerLevel = 500;  // an hour, for each of the commander's levels
constexpr int64_t hoursToFull = 12;

const TextValue mineTexts[] = {{"mine_hours", hoursToFull},
                               {"drums", fullDrums},
                               {"drum_minutes", drumRecovery / minutes(1)},
                               {"revenge_hours", revengeTime / hours(1)},
                               {"plunder_percent", plunderOf(100)}};

// How many raids haven't been recovered from, and since when the next recovery runs.
std::pair<int, Time> raidsAt(const Mine& mine, Time now) {
  // Whole recoveries are taken off and the clock moves on by just as many, so a part already
  // waited isn't lost. With 3 raids and two and a half recoveries passed, 1 raid is left and half
  // of its wait is done.
  const Time recovered = std::max<Time>(0, now - mine.raidTime) / drumRecovery;
  if (recovered >= mine.raids) return {0, now};
  return {mine.raids - static_cast<int>(recovered), mine.raidTime + recovered * drumRecovery};
}

}  // namespace

MineLevel MineLevel::read(const Record& record) {
  return {.id = record.id(),
          .commanderLevel = record.integer("commander_level"),
          .price = record.integer<int64_t>("cost"),
          .bonus = record.integer("product_bonus"),
          .choice = record.integer("choice")};
}

bool hasMine(const Tables& tables, const Player& player) {
  return isOpen(tables, "mine", player.get<Commander>().level);
}

// Divides last to lose little in rounding. Level 10 with a bonus of 20 gives 500 * 10 * 120 / 100
// = 6000 an hour, and so a cap of 72000.
int64_t mineOutput(const Tables& tables, const Player& player) {
  const auto& level = tables.of<MineLevel>().at(player.get<Mine>().productivity);
  return hourlyPerLevel * player.get<Commander>().level * (100 + level.bonus) / 100;
}

int64_t mineCap(const Tables& tables, const Player& player) {
  return hoursToFull * mineOutput(tables, player);
}

int64_t mineStock(const Tables& tables, const Player& player, Time now) {
  const auto& mine = player.get<Mine>();
  // Time beyond a full mine adds nothing, and a clock behind `settled` counts as no time passed.
  const Time passed = std::clamp<Time>(now - mine.settled, 0, hours(hoursToFull));
  const int64_t grown = mineOutput(tables, player) * passed / hours(1);
  // A stock already above the cap is kept as it is, but doesn't grow.
  return std::max(mine.stock, std::min(mineCap(tables, player), mine.stock + grown));
}

Time mineFullAt(const Tables& tables, const Player& player) {
  const auto& mine = player.get<Mine>();
  const int64_t output = mineOutput(tables, player);
  const int64_t missing = mineCap(tables, player) - mine.stock;
  // Rounds up, as rounding down could name a moment when the mine isn't quite full. The output
  // must be above 0.
  return mine.settled + (missing * hours(1) + output - 1) / output;
}

int64_t openStock(const Tables& tables, const Player& player, Time now) {
  return mineStock(tables, player, now) - player.get<Mine>().spared;
}

// Call this before a change of the commander's level or of productivity, or the time since the
// last settling would be counted at the new output.
void settleMine(const Tables& tables, Player& player, Time now) {
  const int64_t stock = mineStock(tables, player, now);
  auto& mine = player.edit<Mine>();
  mine.stock = stock;
  mine.settled = now;
}

int drumsLeft(const Mine& mine, Time now) {
  return fullDrums - raidsAt(mine, now).first;
}

std::optional<Time> nextDrum(const Mine& mine, Time now) {
  const auto [raids, since] = raidsAt(mine, now);
  return raids > 0 ? std::optional(since + drumRecovery) : std::nullopt;
}

// Books the recoveries first, then adds the raid. With all drums full the clock starts now;
// otherwise the recovery under way goes on. It doesn't check for a drum, so ask `drumsLeft`
// before.
void spendDrum(Mine& mine, Time now) {
  std::tie(mine.raids, mine.raidTime) = raidsAt(mine, now);
  ++mine.raids;
}

// The right ends exactly `revengeTime` after the time noted for that robber.
bool mayTakeRevenge(const Player& player, PlayerId on, Time now) {
  const auto& robbers = player.get<Mine>().robbers;
  const auto robber = robbers.find(on);
  return robber != robbers.end() && now < robber->second + revengeTime;
}

int levelOf(const Mine& mine, MineUpgrade which) {
  return which == MineUpgrade::Productivity ? mine.productivity : mine.plundering;
}

// Null once the table has no further row, which is how the highest level is recognised.
const MineLevel* nextLevel(const Tables& tables, const Mine& mine, MineUpgrade which) {
  return tables.of<MineLevel>().find(levelOf(mine, which) + 1);
}

std::optional<Refusal> whyNotUpgrade(const Tables& tables, const Player& player, MineUpgrade which,
                                     Time now) {
  const MineLevel* next = nextLevel(tables, player.get<Mine>(), which);
  if (!next) {
    return which == MineUpgrade::Productivity ? productivityComplete : plunderingComplete;
  }
  if (player.get<Commander>().level < next->commanderLevel) return mineLevelTooHigh;
  return whyNotPay(player, AwardType::Silver, next->price, now);
}

// The least worth taking is a minute's output: 100 silver at 6000 an hour.
std::optional<Refusal> whyNotHarvest(const Tables& tables, const Player& player, Time now) {
  // A mine that was emptied a moment ago isn't worth the way.
  const bool worthIt = mineStock(tables, player, now) >= mineOutput(tables, player) / 60;
  return worthIt ? std::nullopt : std::optional(nothingToHarvest);
}

// Revenge is settled before the targets and drums, so it works on a robber who isn't among the
// targets and with no drum left. Anyone else must be a present target.
std::optional<Refusal> whyNotRaid(const Player& player, PlayerId target, Time now) {
  const auto& mine = player.get<Mine>();
  if (target == player.get<Commander>().id) return ownMine;
  if (mayTakeRevenge(player, target, now)) return std::nullopt;  // takes no drum
  if (std::find(mine.targets.begin(), mine.targets.end(), target) == mine.targets.end()) {
    return noSuchMine;
  }
  return drumsLeft(mine, now) == 0 ? std::optional(noDrumsLeft) : std::nullopt;
}
