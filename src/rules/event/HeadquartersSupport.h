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
  Time taken = 0;  // the last one
  void fields(auto& f) { f("taken", taken); }
};

// Less than a day, so that whoever comes at the same hour finds one each time.
constexpr Time supportTravels = hours(22);
constexpr Time firstSupportTravels = hours(1);

extern const TimedEvent headquartersSupport;

constexpr Refusal supportOnTheWay{2987};

// The one that is on its way, or waits.
Time arrivalOf(const Player& player);
// Beyond the last band that one holds.
const Consignment& consignmentFor(const Tables& tables, int level);
