#pragma once

#include <string>
#include <vector>

#include "rules/legion/Legion.h"

// The legion war: forty legions, three evenings a week. The scores of the first two evenings decide
// which eight meet in the final. Players who have entered fight for their legion one after the
// other; a winner stays on the field until beaten.

enum class WarRound : int { None, Early, Semi, Final };

constexpr int warHour = 20;
constexpr int warLegions = 40, finalists = 8;
constexpr size_t warTeam = 20;  // computer commanders fill it up

struct WarDate {
  WarRound round{};
  Time time = 0;
};
WarDate nextWar(Time now);
// The round of the evening that begins at this time; none on the other days.
WarRound warRoundAt(Time time);
std::string nameOf(const Tables& tables, WarRound round);

const char* awardTableOf(WarRound round);
AwardList entryAward(WarRound round);
constexpr const char* warStreakTable = "legion_war_streak";
int64_t warScoreOf(const Tables& tables, WarRound round, int64_t place);

// What a player has entered for: the time of that evening.
struct WarEntry {
  static constexpr const char* section = "legionWar";
  Period evening = 0;
  void fields(auto& f) { f("evening", evening); }
};
constexpr Refusal alreadyEntered{4360};
constexpr Refusal notInFinal{4361};
std::optional<Refusal> whyNotEnter(const Player& player, Time now);

// One legion among the others: in the scores of a week or in the places of an evening.
struct WarRow {
  int64_t legion = 0;  // below 0 for those of other fronts
  std::string name;
  int emblem = 1;
  int64_t score = 0;   // of the week
  int wins = 0;        // battles of legions, that evening
  int64_t beaten = 0;  // commanders
  int people = 0;      // among its members; of two with the same score, more of them go first
  void fields(auto& f) {
    f("legion", legion), f("name", name), f("emblem", emblem), f("score", score);
    f("wins", wins), f("beaten", beaten), f("people", people);
  }
};

// A battle between two legions, as one of them remembers it.
struct WarBattle {
  std::string enemy;
  int emblem = 1;
  int beaten = 0, lost = 0;  // commanders
  std::vector<int64_t> fights;
  bool won = false;
  void fields(auto& f) {
    f("enemy", enemy), f("emblem", emblem), f("beaten", beaten), f("lost", lost);
    f("fights", fights), f("won", won);
  }
};

struct WarFighter {
  PlayerId id{};
  std::string name;
  int head = 1;
  int beaten = 0, streak = 0;
  void fields(auto& f) {
    f("id", id), f("name", name), f("head", head), f("beaten", beaten), f("streak", streak);
  }
};

// The last evening of one legion.
struct WarReport {
  Period evening = 0;
  WarRound round{};
  int64_t place = 0;
  std::vector<WarBattle> battles;
  std::vector<WarFighter> fighters;  // the best first
  void fields(auto& f) {
    f("evening", evening), f("round", round), f("place", place), f("battles", battles);
    f("fighters", fighters);
  }
};

// What the war's screen shows.
struct WarState {
  std::vector<WarRow> scores;  // of this week, the best first
  std::vector<WarRow> last;    // the places of the last evening
  WarRound lastRound{};
  WarReport report;
  int64_t side = 0;                 // whose report it is: the legion that the player fought for
  std::vector<WarFighter> entered;  // from the own legion
  bool inFinal = false;
  void fields(auto& f) {
    f("scores", scores), f("last", last), f("lastRound", lastRound), f("report", report);
    f("side", side), f("entered", entered), f("inFinal", inFinal);
  }
};
