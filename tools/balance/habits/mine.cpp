/*
 * Runs the mine through four habits: harvesting while gathering, levels while strengthening, raids
 * and rare mines while playing. For the last two a request brings a list of targets, from which
 * the best one within the player's own power is chosen.
 */
#include "rules/mine/Mine.h"

#include "rules/mine/RareMine.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int raiding = 20;  // seconds

const Mine& mine(Life& life) {
  return life.player().get<Mine>();
}

void harvest(Life& life) {
  if (!life.isOpen("mine")) return;
  const int64_t hour = mineOutput(life.tables(), life.player());
  // Waits until the stock has reached one full mineOutput: with an output of 500, a stock of 499
  // stays where it is.
  if (mineStock(life.tables(), life.player(), life.now()) >= hour) life.request("mine.harvest");
}

void upgrade(Life& life) {
  if (!life.isOpen("mine") || life.style().care == Care::Careless) return;
  for (const MineUpgrade which : {MineUpgrade::Productivity, MineUpgrade::Plundering}) {
    const MineLevel* next = nextLevel(life.tables(), mine(life), which);
    // Null means that there is no further level. Otherwise the price may take a quarter of the
    // silver at most: 1,000 needs 4,000.
    if (!next || next->price * 4 > life.has(AwardType::Silver)) continue;
    if (whyNotUpgrade(life.tables(), life.player(), which, life.now())) continue;
    life.request("mine.upgrade", {{"what", which}});
  }
}

// Those first that can be beaten and have most; upon robbers always.
void raid(Life& life) {
  if (!life.isOpen("mine")) return;
  while (drumsLeft(mine(life), life.now()) > 0) {
    // Asked for anew before each raid, as the last one may have changed the stocks.
    if (!life.request("mine.targets")) return;
    const MineTarget* best = nullptr;
    const auto targets = life.answer<std::vector<MineTarget>>("targets");
    for (const MineTarget& target : targets) {
      // A target of equal power still counts as beatable; a stock below 10,000 is not worth a
      // drum.
      if (target.power > life.power() || target.stock < 10'000) continue;
      if (!best || target.stock > best->stock) best = &target;
    }
    if (!best || !life.spend(raiding)) return;
    if (!life.request("mine.raid", {{"target", best->id}})) return;
  }
}

void occupy(Life& life) {
  if (!life.isOpen("mine")) return;
  if (const int held = mine(life).rareMine) {
    // A rare mine is kept until minutesToFull have passed since rareSince; until then no other is
    // looked for.
    if (life.now() < mine(life).rareSince + minutes(minutesToFull)) return;
    life.request("rare_mine.collect", {{"mine", held}});
  }
  if (whyNotOccupy(life.player(), life.now())) return;
  if (!life.request("rare_mine.area", {{"area", areaFor(life.tables(), life.level())}})) return;
  const auto mines = life.answer<std::vector<RareMineState>>("mines");
  const RareMineState* best = nullptr;
  for (const RareMineState& other : mines) {
    if (other.power > life.power()) continue;
    // The earliest `since` wins: 100 comes before 200, and on a tie the first in the list stays.
    if (!best || other.since < best->since) best = &other;
  }
  if (!best || !life.spend(raiding)) return;
  life.request("rare_mine.occupy",
               {{"mine", best->mine}, {"player", best->player}, {"owner", best->owner}});
}

const Habit silver{"mine", When::Gather, harvest};
const Habit levels{"mine levels", When::Strengthen, upgrade};
const Habit raids{"mine raids", When::Play, raid};
const Habit rareMines{"rare mines", When::Play, occupy};

}  // namespace
