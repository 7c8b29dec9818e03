/*
 * Renews the two cards of paying players once no days are left, and buys a pack every 30 days
 * where the style includes packs.
 */
#include "rules/Recharge.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

bool buy(Life& life, const std::string& product) {
  // The order must succeed first, as its answer is the receipt to confirm.
  return life.request("recharge.order", {{"product", product}}) &&
         life.request("recharge.confirm", {{"receipt", life.answer<std::string>("order")}});
}

void pay(Life& life) {
  if (!life.style().pays()) return;
  for (const int card : {1, 2}) {
    if (daysLeft(life.player(), card, life.now()) == 0) {
      if (!buy(life, productOfCard(life.tables(), card).id)) return;
    }
  }
  if (life.style().buys != Spending::CardsAndPacks) return;
  // A reference, so the new date is remembered; a failed purchase leaves it unchanged.
  double& nextPack = life.memory("recharge: next pack");
  if (double(life.now()) < nextPack) return;
  if (buy(life, "pq648")) nextPack = double(life.now() + days(30));
}

const Habit recharge{"recharge", When::Gather, pay};

}  // namespace
