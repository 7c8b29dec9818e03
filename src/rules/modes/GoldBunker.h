#pragma once

#include <algorithm>
#include <optional>

#include "rules/Attempts.h"
#include "rules/battle/SideStage.h"
#include "rules/data/Sections.h"

// A run through the gold bunker goes down from floor to floor until a defeat, and every tenth floor
// holds a chest. Each floor is a battle. To spare the player those that are won anyway, a run
// begins near the deepest floor ever cleared, or deeper if they have grown much stronger since.
// What the floors on the way there hold is theirs all the same.
struct BunkerChest {
  static constexpr const char* table = "gold_bunker_chest";
  int id = 0;  // its floor
  AwardList award;
  static BunkerChest read(const Record& record) { return {record.id(), record.awards("award")}; }
};

struct GoldBunker {
  static constexpr const char* section = "goldBunker";
  Attempts attempts;
  int deepest = 0;  // the deepest floor ever cleared
  int next = 0;     // next floor of the present run; 0: no run
  bool lost = false;
  bool continued = false;  // after a defeat
  DailyCount daily;

  void fields(auto& f) {
    f("attempts", attempts), f("deepest", deepest), f("next", next), f("lost", lost);
    f("continued", continued), f("daily", daily);
  }
};
extern template struct SectionOf<GoldBunker>;

std::optional<Refusal> whyNotBeginBunkerRun(const Tables& tables, const Player& player, Time now);
constexpr AttemptTerms bunkerTerms{.free = 1, .price = 100, .whyNotNow = whyNotBeginBunkerRun};
constexpr int floorsToChest = 10;
constexpr int continuePrice = 50;  // diamonds
constexpr int continueVip = 10;

const Table<SideStage>& bunkerFloors(const Tables& tables);
int64_t guardsPower(const Tables& tables, const SideStage& floor);
// Each run pays for the last eighth of the way down again.
constexpr int firstPaidFloor(const GoldBunker& bunker) {
  return std::max(1, bunker.deepest - bunker.deepest / 8);
}
// Where a new run has its first battle.
int firstFoughtFloor(const Tables& tables, const Player& player);
// Whether a lost run may go on where it ended, for diamonds.
bool mayContinueBunker(const Player& player);
// The award of the deepest floor cleared; empty before the first.
AwardList bunkerDailyAward(const Tables& tables, const Player& player);

constexpr Refusal noBunkerRun{2631};
constexpr Refusal bunkerRunGoesOn{2632};
constexpr Refusal vipTooLowToContinue{2633};
constexpr Refusal bunkerDailyTaken{2634};
constexpr Refusal noFloorCleared{2635};

std::optional<Refusal> whyNotEnterBunker(const Tables& tables, const Player& player, Time now);
std::optional<Refusal> whyNotGoDown(const Player& player);
std::optional<Refusal> whyNotContinueBunker(const Player& player, Time now);
std::optional<Refusal> whyNotTakeBunkerDaily(const Player& player, Time now);
