#pragma once

#include <optional>

#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Tables;

// How often a battle mode can be played a day: so often for free, and for diamonds as often beyond
// that as the VIP level allows.
struct AttemptTerms {
  int free = 0;
  int price = 0;  // of a further one, in diamonds
  int hour = 0;   // at which the day turns
};

struct Attempts {
  DailyCount used, bought;

  int left(const AttemptTerms& terms, Time now) const {
    return terms.free + bought.today(now, terms.hour) - used.today(now, terms.hour);
  }
  void fields(auto& f) { f("used", used), f("bought", bought); }
};

constexpr Refusal noAttemptLeft{2601};
constexpr Refusal noAttemptForSale{2602};

std::optional<Refusal> whyNotBuyAttempt(const Tables& tables, const Player& player,
                                        const Attempts& attempts, const AttemptTerms& terms,
                                        Time now);
