#pragma once

#include <optional>
#include <string>

#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/battle/Battle.h"
#include "rules/data/Tables.h"

enum class BattleType : int {
  Campaign = 1,
  WorldBoss,
  Arena,
  MinePlunder,
  LegionBattle,
  Drill,
  GoldBunker,
  Expedition,
  ClassicBattle,
  Invasion,
  SoulRoad = 12,
  LoneHero,
  GroupBattle,
  LegionBoss,
  LegionWar,
  WarPicture,
  Olympics,
  CrossServer,
  LegionEscort,
  RareMine,
};

// One side of a fight, with what the battle's header shows of it.
struct FightSide {
  std::string name;
  int level = 1;
  int head = 0;  // a commander's portrait, 1 to 4; 0 is an enemy officer
  Formation formation;
  PlayerId player{};  // 0 for anyone else, and in fights of earlier versions

  void fields(auto& f) {
    f("name", name), f("level", level), f("head", head), f("formation", formation);
    f("player", player);
  }
};

// Everything that decides a fight's result, so that the battle can be played again.
struct FightRecord {
  BattleType type = BattleType::Campaign;
  std::string place;  // for the report: "36-15"
  std::string gain;   // for the report: the silver that was robbed, the post that was won
  int background = 1;
  uint64_t seed = 0;
  FightSide attacker, defender;

  // Who has won, once it has been fought, and the edition of the game then: another one might tell
  // it differently.
  std::optional<Side> winner;
  int64_t edition = 0;

  void fields(auto& f) {
    f("type", type), f("place", place), f("gain", gain), f("background", background),
        f("seed", seed);
    f("attacker", attacker), f("defender", defender);
    f("winner", winner), f("edition", edition);
  }
};

// Such a fight has no winner: what counts is the damage.
inline bool isAgainstBoss(const FightRecord& fight) {
  return fight.type == BattleType::WorldBoss || fight.type == BattleType::LegionBoss;
}

// The enemy whom a player has chosen is clearly stronger than they were shown.
constexpr Refusal enemyStronger{1011};

// Later it is forgotten, and can't be watched any more.
constexpr Time fightLife = days(30);
inline bool mayWatch(Time fought, Time now) {
  return now < fought + fightLife;
}

// Plays it again as it was; only for records of the present edition.
inline BattleReport replay(const Tables& tables, const FightRecord& record) {
  return fight(tables, record.attacker.formation, record.defender.formation, record.seed);
}

inline BattleReport fight(const Tables& tables, FightRecord& record) {
  BattleReport report = replay(tables, record);
  record.winner = report.winner;
  record.edition = tables.edition();
  return report;
}
