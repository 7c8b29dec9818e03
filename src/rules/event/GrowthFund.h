#pragma once

#include "rules/Ladder.h"

// Bought once, it pays diamonds at certain levels of the commander, also at those already reached.
struct FundStep {
  static constexpr const char* table = "growth_fund";

  int id = 0;
  int level = 0;
  AwardList award;

  static FundStep read(const Record& r) { return {r.id(), r.integer("level"), r.awards("award")}; }
};

struct GrowthFund {
  static constexpr const char* section = "growth_fund";
  bool bought = false;
  void fields(auto& f) { f("bought", bought); }
};

constexpr int64_t fundPrice = 1000;  // diamonds
constexpr int fundVip = 2;

extern const TimedEvent growthFund;
extern const Ladder<FundStep> fundSteps;

constexpr Refusal fundBought{4202};

std::optional<Refusal> whyNotBuyFund(const Player& player, Time now);
