#pragma once

#include <map>
#include <optional>
#include <string>

#include "rules/Attributes.h"
#include "rules/Ids.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Record;
class Tables;

// What can be researched for the good of all tanks, a row of `technology`. Once its commander's
// level is reached it is activated, then each research spends some books on its next level.
struct Technology {
  static constexpr const char* table = "technology";

  TechnologyId id{};
  int group = 0;  // 1 or 2: the template to which it belongs
  std::string name;
  AttributeType attribute{};
  int amount = 0;     // at level 1
  int openLevel = 0;  // commander level needed

  int64_t amountAt(int level) const;
  std::string picture() const;

  static Technology read(const Record& record);
};

struct ResearchState {
  int level = 0;  // 0 until it is activated
  int steps = 0;  // researches towards the next level
  void fields(auto& f) { f("level", level), f("steps", steps); }
};

struct Laboratory {
  static constexpr const char* section = "technology";
  std::map<TechnologyId, ResearchState> technologies;
  void fields(auto& f) { f("technologies", technologies); }
};
extern template struct SectionOf<Laboratory>;

ResearchState researchOf(const Player& player, TechnologyId technology);

// From one level to the next: the researches it takes, and the books that each costs. Every ten
// levels a new stage begins.
constexpr int researchSteps(int level) {
  return level < 10 ? 1 : level < 20 ? 2 : 3;
}
constexpr int64_t researchBooks(int level) {
  return 1 + (level / 10) * (level / 10) / 5;
}

constexpr Refusal technologyActive{3101};
constexpr Refusal technologyInactive{3102};
constexpr Refusal technologyAtCap{3103};  // of the commander's level
std::optional<Refusal> whyNotActivate(const Player& player, const Technology& technology);
std::optional<Refusal> whyNotResearch(const Player& player, const Technology& technology, Time now);

// What all technologies together add to each tank.
Attributes technologyBonus(const Tables& tables, const Player& player, TankId tank);
