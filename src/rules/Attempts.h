#pragma once

#include <optional>

#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Tables;

// How often a battle mode can be played a day: so often for free, and for diamonds as often beyond
// that as the VIP level allows.
struct AttemptTerms {
  using Rule = std::optional<Refusal>(const Tables&, const Player&, Time);

  int free = 0;
  int price = 0;    // of a further one, in diamonds
  int hour = 0;     // at which the day turns
  Rule& whyNotNow;  // can't the mode be played, however many attempts are left

  // The time by a clock on which this mode's day turns at midnight.
  Time modeTime(Time now) const { return now - hours(hour); }
};

class Attempts {
 public:
  int left(const AttemptTerms& terms, Time now) const {
    return terms.free + boughtToday(terms, now) - used_.today(terms.modeTime(now));
  }
  int boughtToday(const AttemptTerms& terms, Time now) const {
    return bought_.today(terms.modeTime(now));
  }
  void spend(const AttemptTerms& terms, Time now) { used_.add(terms.modeTime(now)); }
  void buy(const AttemptTerms& terms, Time now) { bought_.add(terms.modeTime(now)); }
  void fields(auto& f) { f("used", used_), f("bought", bought_); }

 private:
  DailyCount used_, bought_;
};

constexpr Refusal noAttemptLeft{2601};
constexpr Refusal noAttemptForSale{2602};

std::optional<Refusal> whyNotUseAttempt(const Tables& tables, const Player& player,
                                        const Attempts& attempts, const AttemptTerms& terms,
                                        Time now);
// What only helps in further fights isn't sold once none can be had today.
std::optional<Refusal> whyNoFightAhead(const Tables& tables, const Player& player,
                                       const Attempts& attempts, const AttemptTerms& terms,
                                       Time now);
// None is sold that couldn't be used.
std::optional<Refusal> whyNotBuyAttempt(const Tables& tables, const Player& player,
                                        const Attempts& attempts, const AttemptTerms& terms,
                                        Time now);
