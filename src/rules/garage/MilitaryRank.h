#pragma once

#include <array>
#include <optional>
#include <string>

#include "rules/Attributes.h"
#include "rules/AwardEntry.h"
#include "rules/Ids.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/data/Record.h"

class Tables;

// The commander's own career: ten passed studies, then the promotion to the next rank. Each step
// strengthens all tanks, and each rank pays daily.

// A row of `militaryrank`.
struct MilitaryRank {
  static constexpr const char* table = "militaryrank";
  enum class Perk : int { SoulRoadAward = 9, FirstRoundCover = 10 };

  int id;
  std::string title;
  int level;         // commander level needed for the promotion to it
  Attributes total;  // bonus with all studies of the ranks below
  Perk perk;
  int perkSize;            // in thousandths
  std::string perkMarkup;  // ColorMarkup
  AwardList award;         // daily
  int64_t exploits;        // price of the promotion to the next rank
  AwardEntry letters;
  int chance;  // that the promotion succeeds, in thousandths; 0 at the highest rank

  static MilitaryRank read(const Record& record);
};

// What a study at a rank gives, costs, and how often it is passed. A row of `militaryrank_level`.
struct RankStudy {
  static constexpr const char* table = "militaryrank_level";
  int id;
  Attributes gain;
  int64_t silver, exploits;
  int chance;  // in thousandths
  static RankStudy read(const Record& record);
};

// The commander's experience from the first, second and third study of a day, for some ranks. A row
// of `militaryrank_exp`.
struct StudyExp {
  static constexpr const char* table = "militaryrank_exp";
  int id;
  int lowest, highest;
  std::array<int64_t, 3> exp;
  static StudyExp read(const Record& record);
};

constexpr int studiesOfRank = 10;
constexpr int studiesADay = 3;

struct Career {
  static constexpr const char* section = "career";
  int rank = 1;
  int passed = 0;  // number of studies passed at this rank
  DailyCount studies;
  DailyCount awards;
  void fields(auto& f) {
    f("rank", rank), f("passed", passed), f("studies", studies), f("awards", awards);
  }
};
extern template struct SectionOf<Career>;

// How a study or a promotion ended. These aren't refusals, but their texts stand among those.
constexpr Refusal studyPassed{5301}, studyFailed{5307};
constexpr Refusal promoted{5304}, promotionFailed{5302};

constexpr Refusal studiesIncomplete{5303};
constexpr Refusal studiesComplete{5305};
constexpr Refusal levelTooLowForRank{5306};
constexpr Refusal highestRankReached{5308};
constexpr Refusal studiedEnough{5309};
constexpr Refusal rankAwardTaken{5310};
constexpr Refusal tooFewExploits{5311};

const MilitaryRank& rankOf(const Tables& tables, const Player& player);
std::optional<Refusal> whyNotStudy(const Tables& tables, const Player& player, Time now);
std::optional<Refusal> whyNotPromote(const Tables& tables, const Player& player, Time now);
std::optional<Refusal> whyNotTakeRankAward(const Tables& tables, const Player& player, Time now);
int64_t studyExp(const Tables& tables, const Player& player, Time now);

Attributes rankBonus(const Tables& tables, const Player& player, TankId tank);
// What the rank adds to this, in thousandths: 0 if its perk is another one.
int perkOf(const Tables& tables, const Player& player, MilitaryRank::Perk perk);
