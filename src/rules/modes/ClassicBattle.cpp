/*
 * Draws the classic battles offered to a player, sets up their fights and tells why one may not be
 * fought. The level band decides which battles can be drawn and when a set has run out, and both
 * questions cap the level in the same way. A battle's play type changes the formations before the
 * fight, and the recommended power has to take account of the same changes.
 */
#include "rules/modes/ClassicBattle.h"

#include <algorithm>
#include <cmath>

#include "rules/Commander.h"
#include "rules/Random.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/battle/FightSupplies.h"
#include "rules/garage/Embattle.h"
#include "rules/garage/TankStrength.h"

// Matches the `extern template` in the header, which keeps other sources from instantiating it
// themselves; without this line they would not link.
template struct SectionOf<ClassicBattles>;

namespace {

constexpr int worthAlone = 1300;  // thousandths of its power that one alone is worth against six

const TextValue tripleText{"triples", triplesPerDay};

// Changes the attribute in place, so each formation must pass through here once only. Empty slots
// are skipped.
void multiplyHitPoints(Formation& formation, double factor) {
  for (auto& fighter : formation) {
    if (!fighter) continue;
    int64_t& hp = fighter->attributes[AttributeType::Hp];
    hp = std::llround(double(hp) * factor);
  }
}

// Above the last band its battles go on.
int bandLevel(const Tables& tables, int level) {
  // If the highest band ends at 60, a commander of level 70 counts as 60; lower levels stay as
  // they are. Any test against `lowest` and `highest` needs the level from here.
  int highest = 0;
  for (const auto& battle : tables.of<ClassicBattle>()) highest = std::max(highest, battle.highest);
  return std::min(level, highest);
}

}  // namespace

ClassicBattle ClassicBattle::read(const Record& r) {
  ClassicBattle battle{.id = r.id(),
                       .name = r.text("name"),
                       .story = r.text("story"),
                       .introduction = r.text("desc"),
                       .level = r.integer("level"),
                       .lowest = r.integer("level_min"),
                       .highest = r.integer("level_max"),
                       .stars = r.integer("battle_star"),
                       .type = r.integer<PlayType>("play_type"),
                       .argument = r.integer("battle_arg"),
                       .coefficient = r.real("battle_coefficient", 1),
                       .background = r.integer("fighting_img"),
                       .picture = r.integer("battle_img"),
                       .enemies = readEnemySlots(r)};
  for (const char number : {'1', '2', '3', '4', '5', '6', '7'}) {
    Supplies supplies{r.awards(std::string("award") + number),
                      r.integer(std::string("weight") + number)};
    // A row may use fewer than seven columns: those without a positive weight are no candidates.
    if (supplies.weight > 0) battle.supplies.push_back(std::move(supplies));
  }
  return battle;
}

bool classicsAreOver(const Tables& tables, const Player& player, Time now) {
  const auto& state = player.get<ClassicBattles>();
  // A set drawn on another day is over whatever was won in it.
  if (!isToday(state.day, now)) return true;
  const auto& offered = state.offered;
  const int level = bandLevel(tables, player.get<Commander>().level);
  // This is also true of an empty set, so a player to whom nothing was offered gets a new draw. A
  // battle that has gone from the table ends the set as well.
  return std::all_of(offered.begin(), offered.end(), [](const auto& each) { return each.won; }) ||
         std::any_of(offered.begin(), offered.end(), [&](const auto& each) {
           const auto* battle = tables.of<ClassicBattle>().find(each.battle);
           return !battle || level < battle->lowest || level > battle->highest;
         });
}

std::vector<ClassicBattles::Offered> drawClassics(
    const Tables& tables, int level, Random& random,
    const std::vector<ClassicBattles::Offered>& before) {
  // Must be capped just as in `classicsAreOver`, or a commander above the last band would find
  // nothing to draw.
  level = bandLevel(tables, level);
  std::vector<ClassicBattles::Offered> others, known, drawn;
  for (const ClassicBattle& battle : tables.of<ClassicBattle>()) {
    if (level < battle.lowest || battle.highest < level) continue;
    const bool isKnown =
        std::ranges::find(before, battle.id, &ClassicBattles::Offered::battle) != before.end();
    (isKnown ? known : others).push_back({.battle = battle.id});
  }
  // The order of the two lists makes the preference: known battles are touched only once the
  // others are used up. With two others and three known, both others come and one known. A band
  // with fewer than three battles in all gives a shorter set.
  for (auto* from : {&others, &known}) {
    while (drawn.size() < classicsOffered && !from->empty()) {
      const auto next = from->begin() + random.between(0, int64_t(from->size()) - 1);
      drawn.push_back(*next);
      // Removing it from the list keeps a battle from being drawn twice. It has to be copied
      // first, since erasing invalidates the iterator.
      from->erase(next);
    }
  }
  return drawn;
}

// Takes the player's side by value and changes only that copy, so the effects of the play type
// stay within this fight.
FightRecord classicFight(const Tables& tables, const ClassicBattle& battle, FightSide own) {
  FightRecord fight{
      .type = BattleType::ClassicBattle,
      .place = battle.name,
      .background = battle.background,
      .attacker = std::move(own),
      .defender = {battle.name, battle.level, 0,
                   formationOf(tables.of<Monster>("classicbattle_monster"), battle.enemies)}};
  switch (battle.type) {
    case PlayType::Blitz:
      for (auto& fighter : fight.attacker.formation) {
        if (fighter) fighter->attributes[AttributeType::Morale] += battle.argument;
      }
      break;
    case PlayType::Attrition:
      multiplyHitPoints(fight.attacker.formation, battle.coefficient);
      // Attrition multiplies both sides, Showdown the enemy alone, so the first goes on into the
      // second's case.
      [[fallthrough]];
    case PlayType::Showdown:
      multiplyHitPoints(fight.defender.formation, battle.coefficient);
      break;
    case PlayType::Positional:
      break;
  }
  return fight;
}

int64_t recommendedPower(const Tables& tables, const ClassicBattle& battle) {
  Formation enemy = formationOf(tables.of<Monster>("classicbattle_monster"), battle.enemies);
  // Only Showdown strengthens the enemy without the player. In Attrition both sides gain the same
  // factor, so the plain power still compares them.
  if (battle.type != PlayType::Showdown) return fightPower(enemy);
  multiplyHitPoints(enemy, battle.coefficient);
  // An enemy whose power is 10000 with its multiplied hit points calls for 13000.
  return fightPower(enemy) * worthAlone / 1000;
}

// The time is not needed, but `classicTerms` takes this function as its `whyNotNow`, which fixes
// the parameters.
std::optional<Refusal> whyNotFightClassics(const Tables& tables, const Player& player, Time) {
  return whyClosed(tables, "classicBattle", player);
}

std::optional<Refusal> whyNotFightClassic(const Tables& tables, const Player& player, int battle,
                                          Time now) {
  const auto& state = player.get<ClassicBattles>();
  const auto each = std::find_if(state.offered.begin(), state.offered.end(),
                                 [&](const auto& offered) { return offered.battle == battle; });
  // The checks go from the battle itself to the formation and last to the attempts, so a battle
  // already won is reported as such even when no attempt is left.
  if (each == state.offered.end()) return notOffered;
  if (each->won) return classicWon;
  if (const auto no = whyNotEmbattle(player, player.get<Garage>().formation)) return no;
  return whyNotUseAttempt(tables, player, state.attempts, classicTerms, now);
}
