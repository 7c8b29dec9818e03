// What players do who want to see everything, although it brings them too little to be a habit of
// those by whom the game is balanced.
#include "rules/Ranking.h"
#include "rules/contest/CrossServer.h"
#include "rules/event/Treasury.h"
#include "rules/garage/Embattle.h"
#include "rules/mine/Mine.h"
#include "rules/modes/Expedition.h"
#include "rules/modes/GoldBunker.h"
#include "rules/modes/Invasion.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

// Plays single features to their end through the same kind of requests that a client sends,
// reading the player's state between them. Before a step the rules are asked whether something
// speaks against it; a true answer from a whyNot function is such a reason. Where later steps need
// an earlier one, a refused request ends the habit. The objects at the end tie each function to a
// name and to the moment at which it is due.
void bet(Life& life) {
  if (whyNotBet(life.tables(), life.player(), life.now())) return;
  life.request("ranking.list", {{"name", "cross_server"}});
  const auto rows = life.answer<std::vector<RankRow>>("rows");
  if (!rows.empty()) life.request("cross.bet", {{"contender", rows.front().contender}});
}

// One tank alone loses at last.
void continueInBunker(Life& life) {
  if (!life.isOpen("gold_bunker") || life.player().get<Commander>().vip < continueVip) return;
  // A copy, because the next request replaces the formation; the last one puts the team back,
  // however the fights went.
  const TankPlaces team = life.player().get<Garage>().formation;
  life.request("garage.embattle", {{"tanks", TankPlaces{team.front()}}});
  life.request("gold_bunker.buy_attempt");
  life.request("gold_bunker.enter");
  while (!whyNotGoDown(life.player()) && life.request("gold_bunker.fight")) {
  }
  if (!whyNotContinueBunker(life.player(), life.now())) life.request("gold_bunker.continue");
  life.request("garage.embattle", {{"tanks", team}});
}

void loseTank(Life& life) {
  if (!life.isOpen("expedition")) return;
  life.request("expedition.buy_attempt");
  life.request("expedition.set_out");
  const auto road = roadOf(life.tables());
  const TankId tank = life.player().get<Garage>().formation.front();
  // A reference, so that the loop sees the progress its own requests make. A copy would stay at
  // the same stop.
  const int& passed = life.player().get<Expedition>().passed;
  while (passed < std::ssize(road) &&
         whyNotRevive(life.player(), tank, life.now()) == tankStillFights) {
    // Stops count from 1 but the road from 0: with none passed, stop 1 is road[0].
    const int stop = passed + 1;
    if (!(road[passed].chest
              ? life.request("expedition.open_chest", {{"stop", stop}})
              : life.request("expedition.fight", {{"stop", stop}, {"tanks", TankPlaces{tank}}}))) {
      return;
    }
  }
  if (!whyNotRevive(life.player(), tank, life.now())) {
    life.request("expedition.revive", {{"tank", tank}});
  }
}

void waitForAllWaves(Life& life) {
  while (life.isOpen("invade") && wavesLeft(life.player(), life.now()) > 0) {
    // The time between waves is spent before each fight. If time or fight is refused, the extra
    // isn't asked for either.
    if (!life.spend(betweenWaves) || !life.request("invasion.fight")) return;
  }
  if (!whyNotTakeExtra(life.player(), life.now())) life.request("invasion.take_extra");
}

void leaveRareMine(Life& life) {
  // Zero means that no mine is held.
  if (const int held = life.player().get<Mine>().rareMine) {
    life.request("rare_mine.collect", {{"mine", held}});
  }
}

void invest(Life& life) {
  if (!life.style().pays() || !treasury.run(life.tables(), life.player(), life.now())) return;
  if (!life.request("recharge.order", {{"product", "pq648"}})) return;
  // The order's answer serves as the receipt, so it is read before another request is made.
  life.request("recharge.confirm", {{"receipt", life.answer<std::string>("order")}});
  life.request("treasury.invest", {{"plan", 1}});
}

const Habit bets{"bets", When::Play, bet};
const Habit bunker{"gold bunker with one tank", When::Play, continueInBunker};
const Habit expedition{"expedition with one tank", When::Play, loseTank};
const Habit waves{"invasion to its end", When::Play, waitForAllWaves};
const Habit rareMines{"rare mines for a moment", When::Play, leaveRareMine};
const Habit investments{"treasury", When::Gather, invest};

}  // namespace
