#pragma once

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/TimedEvent.h"

// What headquarters sends each day to commanders of these levels.
struct Consignment {
  static constexpr const char* table = "headquarters_support";

  int id = 0;
  int lowest = 1, highest = 0;
  AwardList award;

  static Consignment read(const Record& record);
};

struct HeadquartersSupport {
  static constexpr const char* section = "headquarters_support";
  Time taken = 0;  // when the player took the last one
  void fields(auto& f) { f("taken", taken); }
};

// Less than a day, so that a player who comes at the same hour each day always finds one.
constexpr Time supportTravels = hours(22);
constexpr Time firstSupportTravels = hours(1);

extern const TimedEvent headquartersSupport;

constexpr Refusal supportOnTheWay{2987};

// When the next consignment arrives, or has arrived.
Time arrivalOf(const Player& player);
std::optional<Refusal> whyNotTakeSupport(const Tables& tables, const Player& player, Time now);
// Beyond the last band of levels it stays the same.
const Consignment& consignmentFor(const Tables& tables, int level);
