/*
 * Measures the fund's steps by commander level and finds what stops a player from buying it.
 */
#include "rules/event/GrowthFund.h"

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Offer.h"
#include "rules/event/EventRefusals.h"

const TimedEvent growthFund{"growth_fund"};

const Ladder<FundStep> fundSteps{
    {.name = "growth_fund", .notEarned = goalNotReached, .redDot = "growth_fund"},
    [](const Tables&, const Player& player, const FundStep& step, Time) {
      // Until the fund is bought the level counts as 0. Buying it at level 30 therefore counts at
      // once for steps at 10, 20 and 30.
      const bool bought = player.get<GrowthFund>().bought;
      return Progress{bought ? player.get<Commander>().level : 0, step.level};
    }};

std::optional<Refusal> whyNotBuyFund(const Player& player, Time now) {
  if (player.get<GrowthFund>().bought) return fundBought;
  if (player.get<Commander>().vip < fundVip) return vipTooLow;
  return whyNotPay(player, AwardType::Diamond, fundPrice, now);
}
