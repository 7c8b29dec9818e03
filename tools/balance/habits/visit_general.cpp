/*
 * Buys from one general while more than the spared diamonds are held and the quote is not refused.
 */
#include "rules/event/VisitGeneral.h"

#include "rules/Commander.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int orangeIron = 3;     // the general who gives it
constexpr int64_t spared = 1000;  // diamonds for other things

void visit(Life& life) {
  // Built anew for each check, so that the quote sees the player as the last purchase left them.
  const auto visit = [&] { return ShopVisit{life.tables(), life.player(), life.now()}; };
  while (amountOf(life.player(), AwardType::Diamond, life.now()) > spared &&
         !quote(visit(), generals, *generals.offer(visit(), orangeIron), 1).refusal) {
    if (!life.request("offer.buy", {{"shop", "visit_general"}, {"offer", orangeIron}})) return;
  }
}

const Habit visits{"visits to generals", When::Gather, visit};

}  // namespace
