#pragma once

#include <array>

#include "rules/Player.h"
#include "rules/Random.h"
#include "rules/battle/Battle.h"
#include "rules/data/Record.h"
#include "rules/data/Tables.h"

// How much of what a level offers the player has made use of.
enum class Care {
  Careless,  // fights on, and strengthens later
  Steady,    // keeps up, as people do who play each day
  Thorough,  // strengthens all that they can before fighting on
};

// Tank ids by slot, 0 for an empty one.
using TankLine = std::array<int, formationSlots>;

constexpr TankLine firstTanks = {18, 19, 0, 13, 0, 0};  // every player starts with these

// How far a steady player has come on reaching a commander level: a row of `model_player`.
// tools/balance measures it in the lives that it lives. Rows beyond the highest level tell how they
// go on from there.
struct Standing {
  static constexpr const char* table = "model_player";
  // A source of strength: its column, and its name for players.
  struct Source {
    const char* column;
    const char* name;
  };
  // Steps are those of all six tanks together, or of what strengthens all of them.
  enum Step : size_t {
    TankLevel,  // on average, as are the levels of equipment and technologies
    Reform,
    Advance,
    EquipLevel,
    EquipKind,  // from nothing to the best suit
    Alloy,
    TechnologyLevel,
    Crew,
    Soul,
    Study,  // and promotions
    LegionSkill,
    SetStar,
    KnownTank,
    KnownCrew,
    Count
  };
  static constexpr std::array<Source, Count> sources = {{{"tank_level", "战车"},
                                                         {"reforms", "战车"},
                                                         {"advances", "进阶"},
                                                         {"equip_level", "装备"},
                                                         {"equip_kinds", "装备"},
                                                         {"alloys", "合金"},
                                                         {"technology_level", "科技"},
                                                         {"crew", "乘员"},
                                                         {"souls", "军魂"},
                                                         {"studies", "军衔"},
                                                         {"legion_skills", "军团技能"},
                                                         {"set_stars", "坦克成就"},
                                                         {"known_tanks", "战车图鉴"},
                                                         {"known_crew", "乘员图鉴"}}};

  int id = 0;  // the commander's level
  TankLine tanks{};
  std::array<int, Count> steps{};

  static Standing read(const Record& record);
};

int highestLevel(const Tables& tables);  // of a commander

// Between two rows everything grows evenly.
Standing standingAt(const std::vector<Standing>& rows, int level);

// Gives the player a formation and all that strengthens it.
void becomeModel(const Tables& tables, Player& player, int level, const Standing& standing);
// Makes a player who has just reached the commander level, or has gone on beyond the highest one.
void becomeModel(const Tables& tables, Player& player, int level, Care care);

// Makes one of many such players, who like other tanks and are a little ahead or behind.
void becomeModel(const Tables& tables, Player& player, int level, Care care, Random& random);

// Gives the formation of such a player, also with other tanks: certain ones, or as good ones to
// somebody's taste.
Formation modelFormation(const Tables& tables, int level, Care care);
Formation modelFormation(const Tables& tables, int level, Care care, const TankLine& tanks);
Formation modelFormation(const Tables& tables, int level, Care care, Random taste);
