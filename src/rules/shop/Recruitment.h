#pragma once

#include <optional>
#include <set>

#include "rules/AwardEntry.h"
#include "rules/Ids.h"
#include "rules/Ladder.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Random;
class Record;
class Tables;

// The two cards of the recruitment building: materials and common tanks for orders or silver, and
// better tanks for diamonds.
enum class RecruitCard : int { Field = 1, FiringLine = 2 };

enum class Draw : int { Free = 0, Single = 1, Ten = 10 };
constexpr int picksOf(Draw draw) {
  return draw == Draw::Ten ? 10 : 1;
}

struct Recruitment {
  static constexpr const char* section = "recruitment";

  Deadline fieldFree;  // when the next free draw is due
  Deadline lineFree;
  int lineDraws = 0;    // all draws ever made at the firing line
  int commonInRow = 0;  // draws there since the last rare tank
  DailyCount silverDraws;
  std::set<int> claimed;  // only in games of earlier versions (server/upgrade): see `Claims`

  Time freeFrom(RecruitCard card) const {
    return card == RecruitCard::Field ? fieldFree : lineFree;
  }
  void fields(auto& f) {
    f("fieldFree", fieldFree), f("lineFree", lineFree), f("lineDraws", lineDraws);
    f("commonInRow", commonInRow), f("claimed", claimed);
    f("silverDraws", silverDraws);
  }
};
extern template struct SectionOf<Recruitment>;

// What a card may bring, a row of its pool.
struct RecruitChance {
  int id = 0;
  int weight = 0;
  AwardList award;
  // A common tank that comes no more after so many common ones in a row, so that a rare one must
  // come in the end; 0 for no bound.
  int longestRow = 0;

  static RecruitChance read(const Record& record);
};

// An award for a number of draws at the firing line.
struct RecruitMilestone {
  static constexpr const char* table = "recruit_achievement";

  int id = 0;
  int times = 0;
  AwardList award;

  static constexpr auto order = &RecruitMilestone::times;
  static RecruitMilestone read(const Record& record);
};

constexpr ItemId recruitOrder{1};

constexpr Refusal noFreeDraw{1801};
constexpr Refusal noSilverDraws{1802};

// Draws in the field that silver may still pay today.
constexpr int silverDrawsPerDay = 10;
int silverDrawsLeft(const Player& player, Time now);

// The free draw's wait until the next one.
constexpr Time freeDrawWait(RecruitCard card) {
  return card == RecruitCard::Field ? hours(2) : hours(24);
}

// In the field orders are taken as long as they suffice, then silver.
AwardEntry priceOf(const Player& player, RecruitCard card, Draw draw);
int64_t ordersOf(const Player& player);

std::optional<Refusal> whyNotDraw(const Player& player, RecruitCard card, Draw draw, Time now);
extern const Ladder<RecruitMilestone> recruitMilestones;

// One pick from the card's pool; it counts how many common ones came in a row.
AwardList pickFrom(const Tables& tables, RecruitCard card, int& commonInRow, Random& random);
