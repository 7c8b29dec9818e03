#include "rules/contest/Arena.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int arenaFight = 20;  // seconds

// The best place that is more likely won than not; if there is none, the nearest one.
void climb(Life& life) {
  if (!life.isOpen("arena")) return;
  if (!life.request("arena.open")) return;
  while (!whyNotChallenge(life.tables(), life.player(), life.now()) && life.spend(arenaFight)) {
    const auto opponents = life.answer<std::vector<ArenaOpponent>>("opponents");
    const ArenaOpponent* choice = nullptr;
    for (const ArenaOpponent& opponent : opponents) {
      if (!choice && opponent.odds > 50) choice = &opponent;
    }
    if (!choice) choice = &opponents.back();
    if (!life.request("arena.challenge", {{"place", choice->place}, {"player", choice->player}})) {
      return;
    }
  }
  while (!whyNotDrawArenaCard(life.player())) life.request("arena.draw_card");
}

// Pieces that are sold once, the best ones when they can be paid; then books and cards by turns.
void shopInArena(Life& life) {
  if (!life.isOpen("arena")) return;
  const auto buy = [&](int id) {
    const ShopVisit visit{life.tables(), life.player(), life.now()};
    const auto offer = arenaShop.offer(visit, id);
    if (!offer || quote(visit, arenaShop, *offer, 1).refusal) return false;
    return life.request("offer.buy", {{"shop", "arena_shop"}, {"offer", id}, {"count", 1}});
  };
  for (int id = 1; id <= 4; ++id) buy(id);
  double& turn = life.memory("arena shop: turn");
  constexpr int kCards = 19, kBooks = 21;
  while (buy(static_cast<int64_t>(turn) % 2 == 0 ? kBooks : kCards)) ++turn;
}

const Habit ladder{"arena", When::Play, climb};
const Habit arenaGoods{"arena shop", When::Gather, shopInArena};

}  // namespace
