/*
 * Turns iron and reputation into goods from the prop shop, in a fixed order. `buy` finds the goods
 * among the current offers and reports whether the purchase went through, which ends the loops in
 * `spend`.
 */
#include "rules/shop/Shops.h"

#include "rules/Holdings.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

bool buy(Life& life, const Shop& shop, const AwardEntry& goods) {
  const ShopVisit visit{life.tables(), life.player(), life.now()};
  for (const Offer& offer : shop.offers(visit)) {
    // The first award must match in full, amount included: looking for 10 cards passes over an
    // offer of 5.
    if (offer.award.front() != goods || quote(visit, shop, offer, 1).refusal) continue;
    return life.request("offer.buy", {{"shop", shop.terms().name}, {"offer", offer.id}});
  }
  return false;
}

// Iron becomes recruits and equipment, some reputation experience cards; what tanks' sets and
// advancing need is kept.
void spend(Life& life) {
  constexpr int kRecruitOrder = 1, kFirstPiece = 29, kLastPiece = 32;
  constexpr int64_t kKeptBlue = 100, kKeptPurple = 300, kTanks = 6;
  while (life.has(AwardType::BlueIron) > kKeptBlue) {
    if (!buy(life, propShop, {1, AwardType::Item, kRecruitOrder})) break;
  }
  buy(life, propShop, {10, AwardType::TankExpCard});
  for (int piece = kFirstPiece; piece <= kLastPiece; ++piece) {
    const AwardEntry goods{1, AwardType::Equip, piece};
    while (life.has(AwardType::PurpleIron) > kKeptPurple &&
           countOf(life.player(), goods, life.now()) < kTanks) {
      // A failed purchase ends the whole habit, so later pieces are not tried; the recruit orders
      // above merely break off.
      if (!buy(life, propShop, goods)) return;
    }
  }
}

const Habit shops{"shops", When::Strengthen, spend};

}  // namespace
