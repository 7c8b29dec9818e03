/*
 * Leads the expedition along its road, opening chests and fighting at the other stops, and spends
 * what it earns in its shop. The count of passed stops in the player's state drives the march:
 * each round reads it again, so a run begun earlier is carried on where it stood. Tanks are chosen
 * afresh for each fight, because losses last from one stop to the next.
 */
#include "rules/modes/Expedition.h"

#include <algorithm>

#include "rules/garage/TankStrength.h"
#include "rules/modes/ExpeditionShop.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int expeditionFight = 30;  // seconds, with the choice of tanks

const Expedition& run(Life& life) {
  return life.player().get<Expedition>();
}

// The strongest of those that can still fight, the sturdy ones in front.
TankPlaces choose(Life& life) {
  std::vector<std::pair<int64_t, TankId>> fit;
  for (const auto& [tank, state] : life.player().get<Garage>().tanks) {
    const int left = wholeTank - lostBy(run(life), tank);
    if (left == 0) continue;
    const int64_t power = fightPower(attributesOf(life.tables(), life.player(), tank));
    // Power counts in proportion to what is left of the tank: 1,000 with half of it left ranks as
    // 500, behind a whole tank of 600.
    fit.emplace_back(power * left / wholeTank, tank);
  }
  std::sort(fit.rbegin(), fit.rend());
  fit.resize(std::min(fit.size(), formationSlots));
  TankPlaces places{};
  size_t front = 0, rear = formationSlots;
  for (const auto& [power, tank] : fit) {
    const bool isGun = life.tables().of<TankModel>().at(tank).type == TankClass::Gun;
    // Guns fill the places from the back and the others from the front, the strongest at the outer
    // ends. With six places, four others take 0 to 3 and two guns 5 and 4. The list is no longer
    // than the formation, so the two never meet.
    places[isGun ? --rear : front++] = tank;
  }
  return places;
}

bool revive(Life& life) {
  const auto& garage = life.player().get<Garage>();
  // One tank for each call, the first in the garage's formation that may be revived; the places
  // from choose play no part here.
  for (const TankId tank : garage.formation) {
    if (tank == TankId{} || whyNotRevive(life.player(), tank, life.now())) continue;
    return life.request("expedition.revive", {{"tank", tank}});
  }
  return false;
}

// Attack, defence and repair first; what is left is for revivals, or for more of the same where
// there is plenty.
void boost(Life& life) {
  constexpr int64_t kPlenty = 20;
  for (const Boost boost :
       {Boost::Attack, Boost::Repair, Boost::Defence, Boost::Hp, Boost::Morale, Boost::Critical}) {
    // The first of each kind is bought whenever the rules allow it. Another needs more than twenty
    // times its price in whisky: at a price of 10, more than 200.
    while (!whyNotBoost(life.player(), boost, life.now()) &&
           (run(life).boosts[static_cast<size_t>(boost)] == 0 ||
            life.has(AwardType::Whisky) > kPlenty * boostPrice(run(life), boost))) {
      if (!life.request("expedition.boost", {{"boost", boost}})) return;
    }
  }
}

void march(Life& life) {
  if (!life.isOpen("expedition")) return;
  const auto road = roadOf(life.tables());
  // Refused while no new run can begin; the march then goes on with the present one, without
  // buying boosts again.
  if (!whyNotSetOut(life.tables(), life.player(), life.now())) {
    life.request("expedition.set_out");
    boost(life);
  }
  for (int lost = 0; run(life).passed < static_cast<int>(road.size());) {
    // Stops count from 1 and the road from index 0: with none passed, stop 1 is road[0].
    const int stop = run(life).passed + 1;
    if (road[stop - 1].chest) {
      if (!life.request("expedition.open_chest", {{"stop", stop}})) return;
      continue;
    }
    const TankPlaces places = choose(life);
    // A revival changes who is fit, so the round starts over and chooses again. When nobody can be
    // revived, the march is over.
    if (whyNotFight(life.tables(), life.player(), stop, places)) {
      if (!revive(life)) return;
      continue;
    }
    // Defeats add up over the whole march, not for each stop. After the third no more fights are
    // started.
    if (lost >= 3 || !life.spend(expeditionFight)) return;
    if (!life.request("expedition.fight", {{"stop", stop}, {"tanks", places}})) return;
    if (run(life).passed >= stop) continue;
    ++lost;
    // Whether this succeeds does not matter; the next round makes do with those who are fit.
    revive(life);
  }
}

// The monthly pack, then advance material; whisky when there is none for a run.
void shopForExpedition(Life& life) {
  const auto buy = [&](AwardType type, int id, int64_t least) {
    const ShopVisit visit{life.tables(), life.player(), life.now()};
    // The first offer that fits and can be paid is bought, one unit for each call. False means
    // that there was none or that the request failed, which ends the loop over advance material.
    for (const Offer& offer : expeditionShop.offers(visit)) {
      const AwardEntry& goods = offer.award.at(0);
      if (goods.type != type || goods.id != id || goods.num < least) continue;
      if (quote(visit, expeditionShop, offer, 1).refusal) continue;
      return life.request(
          "offer.buy", {{"shop", expeditionShop.terms().name}, {"offer", offer.id}, {"count", 1}});
    }
    return false;
  };
  constexpr int kMonthlyPack = 14;
  if (!life.isOpen("expedition")) return;
  buy(AwardType::Item, kMonthlyPack, 1);
  if (life.has(AwardType::Whisky) < 500) buy(AwardType::Whisky, 0, 1000);
  while (buy(AwardType::AdvanceMaterial, 0, 1)) {
  }
}

const Habit road{"expedition", When::Play, march};
const Habit expeditionGoods{"expedition shop", When::Gather, shopForExpedition};

}  // namespace
