#pragma once

#include <string>
#include <vector>

#include "rules/Holdings.h"
#include "rules/garage/Armament.h"
#include "rules/garage/Technology.h"
#include "rules/talk/Chat.h"

// What the pages of another player's profile show, and nothing else.
struct Profile {
  struct Tank {
    TankId tank{};
    int place = 0;  // in the formation, 1 to 6
    int level = 1;
    int star = 0;
    int64_t power = 0;
    std::vector<OwnedEquip> equips;
    void fields(auto& f) {
      f("tank", tank), f("place", place), f("level", level), f("star", star), f("power", power);
      f("equips", equips);
    }
  };
  // A set of tanks, and what it gives at the star that it has reached.
  struct Achievement {
    std::string name;
    std::map<AttributeType, int64_t> bonuses;
    void fields(auto& f) { f("name", name), f("bonuses", bonuses); }
  };

  PlayerCard player;
  int64_t place = 0;  // in the arena, 0 for none
  std::vector<Tank> tanks;
  std::map<TechnologyId, ResearchState> technologies;
  std::vector<int> armaments;    // the level of each kind, 0 while it is closed
  std::map<int, int64_t> souls;  // of the strongest tank: the level of each row of `soul`
  std::vector<Achievement> achievements;

  void fields(auto& f) {
    f("player", player), f("place", place), f("tanks", tanks), f("technologies", technologies);
    f("armaments", armaments), f("souls", souls), f("achievements", achievements);
  }
};
