/*
 * Makes the player do certain things a single time, each guarded by the player's tally of that
 * act. While the total is zero the act is tried, so one that could not be done is tried again when
 * the habit next runs. The helpers pick the first candidate that will do, make their requests and
 * stop.
 */
#include "rules/Tally.h"
#include "rules/garage/Alloy.h"
#include "rules/garage/Training.h"
#include "rules/shop/Shops.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

bool isNew(const Life& life, Act act) {
  return tallyOf(life.player()).total(act) == 0;
}

void buyAlloy(Life& life) {
  const ShopVisit visit{life.tables(), life.player(), life.now()};
  for (const Offer& offer : propShop.offers(visit)) {
    if (!bringAlloys(life.tables(), offer.award.front())) continue;
    if (quote(visit, propShop, offer, 1).refusal) continue;
    life.request("offer.buy", {{"shop", propShop.terms().name}, {"offer", offer.id}});
    // Leaves after one purchase, whatever the answer, so that no second alloy is paid for.
    return;
  }
}

void trainSomebody(Life& life) {
  for (const auto& [tank, state] : life.player().get<Garage>().tanks) {
    // Tanks that may not be trained now are passed over until one is found.
    if (whyNotTrainRapidly(life.player(), tank, life.now())) continue;
    life.request("training.rapid", {{"tank", tank}});
    return;
  }
}

// It is called back from the training ground.
void reformTank(Life& life) {
  for (const auto& [tank, state] : life.player().get<Garage>().tanks) {
    // The level needed depends on the reforms already made. Only the first tank that has reached
    // it is dealt with, even if the rules then refuse the reform.
    if (state.level < reformLevel(state.reforms)) continue;
    if (slotOf(life.player(), tank)) life.request("training.stop", {{"tank", tank}});
    // Asked after the tank has been stopped, so that the answer is for a tank that is out of
    // training.
    if (!whyNotReform(life.player(), tank, life.now())) {
      life.request("training.reform", {{"tank", tank}});
    }
    return;
  }
}

// What is done once because a task asks for it, or to see what it is.
void tryOut(Life& life) {
  if (life.style().care == Care::Careless || life.level() < 50) return;
  if (isNew(life, Act::Chatted)) life.request("chat.send", {{"channel", 1}, {"text", "大家好"}});
  if (isNew(life, Act::WroteToService)) life.request("service.write", {{"text", "谢谢"}});
  if (isNew(life, Act::BoughtAlloy)) buyAlloy(life);
  if (isNew(life, Act::TrainedRapidly)) trainSomebody(life);
  if (isNew(life, Act::ReformedTank)) reformTank(life);
}

const Habit firsts{"firsts", When::Strengthen, tryOut};

}  // namespace
