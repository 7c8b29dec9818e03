#include "rules/Holdings.h"
#include "rules/contest/CrossServer.h"
#include "rules/contest/Olympics.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int contestFight = 25;  // seconds

constexpr size_t evenOpponent = 1;  // brings most points on average

void competeInOlympics(Life& life) {
  const auto run = olympics.run(life.tables(), life.player(), life.now());
  if (!run || whyNotCompete(life.tables(), life.player(), life.now())) return;
  if (!life.request("olympics.open")) return;
  while (!whyNotCompete(life.tables(), life.player(), life.now()) && life.spend(contestFight)) {
    if (!life.request("olympics.compete", {{"opponent", evenOpponent}})) return;
  }
}

void competeAcrossServers(Life& life) {
  if (whyNotCross(life.tables(), life.player(), life.now())) return;
  if (!life.request("cross.open")) return;
  const auto& state = life.player().get<CrossServer>();
  while (state.attempts.left(crossTerms, life.now()) > 0 && life.spend(contestFight)) {
    if (!life.request("cross.compete", {{"opponent", evenOpponent}})) return;
  }
}

// The player's own packs give something to the district as well.
void claimWelfare(Life& life) {
  if (life.player().get<CrossServer>().welfareWaiting > 0) life.request("cross.claim_welfare");
}

// What is worth most to a player who strengthens tanks.
void shop(Life& life, const Shop& shop, std::initializer_list<int> wanted) {
  for (const int id : wanted) {
    const ShopVisit visit{life.tables(), life.player(), life.now()};
    const auto offer = shop.offer(visit, id);
    if (!offer || quote(visit, shop, *offer, 1).refusal) continue;
    life.request("offer.buy", {{"shop", shop.terms().name}, {"offer", id}, {"count", 1}});
  }
}

// Their worth is that of the goods.
const Purse coins{"gladiator coins", 0, [](const Player& player) {
                    return amountOf(player, AwardType::Item, gladiatorCoins(1).id, 0);
                  }};
const Habit games{"olympics", When::Play, competeInOlympics};
const Habit cross{"cross-server", When::Play, competeAcrossServers};
const Habit welfare{"cross-server welfare", When::Gather, claimWelfare};
const Habit contestGoods{"contest shops", When::Gather, [](Life& life) {
                           // The treasury first: from level 100 on, and each of its goods only so
                           // often.
                           shop(life, olympicShop, {3, 2, 1, 13, 8, 9, 10, 12, 7, 4, 5, 14});
                           shop(life, crossShop, {43, 35});
                         }};

}  // namespace
