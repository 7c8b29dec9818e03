#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/Attempts.h"
#include "rules/battle/FightRecord.h"
#include "rules/battle/Monster.h"
#include "rules/data/Sections.h"

class Random;

// How a classic battle departs from others.
enum class PlayType : int {
  Blitz = 1,      // the player's tanks begin with more morale: `argument`
  Positional,     // as everywhere
  Attrition = 4,  // all tanks have `coefficient` times their hit points
  Showdown,       // the same for a single enemy
};

// A battle of history, for the commanders of its level band.
struct ClassicBattle {
  static constexpr const char* table = "classicbattle";
  struct Supplies {
    AwardList award;
    int weight = 0;
  };

  int id = 0;
  std::string name, story, introduction;
  int level = 0, lowest = 0, highest = 0;
  int stars = 0;
  PlayType type{};
  int argument = 0;
  double coefficient = 1;
  int background = 1;
  int picture = 0;
  EnemySlots enemies{};
  std::vector<Supplies> supplies;  // a victory brings one of them

  static ClassicBattle read(const Record& record);
};

struct ClassicBattles {
  static constexpr const char* section = "classic";

  struct Offered {
    int battle = 0;
    bool won = false;
    void fields(auto& f) { f("battle", battle), f("won", won); }
  };
  std::vector<Offered> offered;
  DayNumber day;  // on which they were drawn
  Attempts attempts;

  void fields(auto& f) { f("offered", offered), f("day", day), f("attempts", attempts); }
};
extern template struct SectionOf<ClassicBattles>;

constexpr size_t classicsOffered = 3;
constexpr int classicRefreshPrice = 5;  // diamonds
std::optional<Refusal> whyNotFightClassics(const Tables& tables, const Player& player, Time now);
constexpr AttemptTerms classicTerms{.free = 3, .price = 20, .whyNotNow = whyNotFightClassics};

inline int classicsLeft(const Player& player, Time now) {
  return player.get<ClassicBattles>().attempts.left(classicTerms, now);
}

// Whether a new set is due: each day, when all are won, and when the commander has left their band.
bool classicsAreOver(const Tables& tables, const Player& player, Time now);
// Those that `before` holds come only where the band has no others.
std::vector<ClassicBattles::Offered> drawClassics(
    const Tables& tables, int level, Random& random,
    const std::vector<ClassicBattles::Offered>& before = {});

// Both sides as the battle's play type lets them fight.
FightRecord classicFight(const Tables& tables, const ClassicBattle& battle, FightSide own);
// The power with which a player is about a match for the enemy.
int64_t recommendedPower(const Tables& tables, const ClassicBattle& battle);

constexpr Refusal notOffered{1901};
constexpr Refusal classicWon{1902};

std::optional<Refusal> whyNotFightClassic(const Tables& tables, const Player& player, int battle,
                                          Time now);
