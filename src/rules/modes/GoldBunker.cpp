/*
 * Decides where a run through the bunker begins and which steps a player may take in it. A run is
 * under way while next is set and lost is false: only then can one go down, and only otherwise can
 * a new run begin. A lost run can be continued for diamonds or simply replaced by a new one. The
 * functions here only read the player's state; changing it is left to the callers.
 */
#include "rules/modes/GoldBunker.h"

#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/garage/Embattle.h"
#include "rules/garage/TankStrength.h"

template struct SectionOf<GoldBunker>;

namespace {
// The row type is shared with other modes, so the table goes by its name, the same one that
// bunkerFloors asks for.
const Tables::Shared<SideStage> floors{"gold_bunker_checkpoint"};
const TextValue bunkerTexts[] = {{"floors_to_chest", floorsToChest}, {"bunker_vip", continueVip}};
}  // namespace

const Table<SideStage>& bunkerFloors(const Tables& tables) {
  return tables.of<SideStage>("gold_bunker_checkpoint");
}

int64_t guardsPower(const Tables& tables, const SideStage& floor) {
  return fightPower(formationOf(tables.of<Monster>("gold_bunker_monster"), floor.enemies));
}

// Starts near the deepest floor and walks down past guards that are too weak. With 40 floors
// cleared the walk starts at 35, the first paid floor; with 100 it starts at 91, since 88 would be
// more than ten floors back. An own power of 8000 stops it at the first guards above 7000. The
// last floor is returned without a comparison, so there is always a battle.
int firstFoughtFloor(const Tables& tables, const Player& player) {
  const auto& bunker = player.get<GoldBunker>();
  const int64_t own = fightPower(formationOf(tables, player));
  const int bottom = bunkerFloors(tables).rows().back().id;
  // Guards who are weaker by a seventh hardly ever win.
  const auto isMatch = [&](int floor) {
    return guardsPower(tables, bunkerFloors(tables).at(floor)) * 8 > own * 7;
  };
  int floor = std::max(firstPaidFloor(bunker), bunker.deepest - floorsToChest + 1);
  while (floor < bottom && !isMatch(floor)) ++floor;
  return floor;
}

// The same two conditions as in whyNotContinueBunker, but without the price.
bool mayContinueBunker(const Player& player) {
  return player.get<GoldBunker>().lost && player.get<Commander>().vip >= continueVip;
}

AwardList bunkerDailyAward(const Tables& tables, const Player& player) {
  const SideStage* floor = bunkerFloors(tables).find(player.get<GoldBunker>().deepest);
  return floor ? floor->dailyAward : AwardList{};
}

// A lost run doesn't stand in the way, even though its next floor is still set.
std::optional<Refusal> whyNotBeginBunkerRun(const Tables& tables, const Player& player, Time) {
  if (const auto no = whyClosed(tables, "gold_bunker", player)) return no;
  const auto& bunker = player.get<GoldBunker>();
  return bunker.next && !bunker.lost ? std::optional(bunkerRunGoesOn) : std::nullopt;
}

std::optional<Refusal> whyNotEnterBunker(const Tables& tables, const Player& player, Time now) {
  return whyNotUseAttempt(tables, player, player.get<GoldBunker>().attempts, bunkerTerms, now);
}

std::optional<Refusal> whyNotGoDown(const Player& player) {
  const auto& bunker = player.get<GoldBunker>();
  if (!bunker.next || bunker.lost) return noBunkerRun;
  return whyNotEmbattle(player, player.get<Garage>().formation);
}

// The payment is checked last, so a player without a lost run or the VIP level hears of that
// first.
std::optional<Refusal> whyNotContinueBunker(const Player& player, Time now) {
  if (!player.get<GoldBunker>().lost) return noBunkerRun;
  if (player.get<Commander>().vip < continueVip) return vipTooLowToContinue;
  return whyNotPay(player, AwardType::Diamond, continuePrice, now);
}

std::optional<Refusal> whyNotTakeBunkerDaily(const Player& player, Time now) {
  const auto& bunker = player.get<GoldBunker>();
  if (bunker.deepest == 0) return noFloorCleared;
  if (bunker.daily.today(now) > 0) return bunkerDailyTaken;
  return std::nullopt;
}
