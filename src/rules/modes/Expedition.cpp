/*
 * Lays out an expedition: a road of enemies and chests, drawn to suit the player's power, on which
 * tanks carry their losses from one fight to the next. `drawRoad` fixes the enemies and their
 * strength; for each fight both formations are built anew from the tables, the boosts and the
 * losses kept so far, and `takeLosses` writes the result back. Losses are kept as parts of
 * `wholeTank`, not as hit points, so they stay right when a tank's full hit points change. Stops
 * are passed strictly in order, which the refusals at the end enforce.
 */
#include "rules/modes/Expedition.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <span>

#include "rules/Random.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/garage/Embattle.h"
#include "rules/garage/PowerLeft.h"
#include "rules/garage/TankStrength.h"

template struct SectionOf<Expedition>;

namespace {

constexpr int bossStrength = 1250;     // thousandths of the player's power
constexpr size_t alikeStages = 8;      // stages among which one is drawn
constexpr int matchingStrength = 720;  // thousandths at which such units are a match for a player's
constexpr int regained = 20;           // per cent that survivors regain after a victory
constexpr int percentOfMorale = 25;    // per cent of a full morale

// Both arrays are indexed by the value of `Boost`, so their entries must stay in the order of that
// enum and cover all of it.
const int64_t boostPrices[] = {80, 80, 100, 80, 80, 80};
const int boostSteps[] = {10, 10, 10, 5, 10, percentOfMorale};
constexpr int64_t revivalStep = 100;

const TextValue expeditionText{"free_expeditions", expeditionTerms.free};

RoadEnemy enemyOf(const Tables& tables, const ExpeditionStage& stage, bool isBoss, int64_t power) {
  RoadEnemy enemy{.stage = stage.id, .isBoss = isBoss};
  // Measured before `strength` is set, thus at the strength a new `RoadEnemy` starts with.
  const int64_t own = fightPower(formationOf(tables, enemy));
  // For a power of 10000 against troops of 8000 this gives 10000 * 720 / 8000 = 900 thousandths.
  // The lower limit of 1 keeps very weak players from meeting enemies of no strength.
  enemy.strength = static_cast<int>(std::max<int64_t>(1, power * matchingStrength / own));
  return enemy;
}

// The one of that number, if it is what the player has come to.
std::optional<RoadStop> nextStop(const Tables& tables, const Expedition& run, int stop) {
  const auto road = roadOf(tables);
  // A run without enemies has not begun. `passed` counts stops, chests included, and stops are
  // numbered from 1, hence the index below.
  if (run.enemies.empty() || stop != run.passed + 1 || stop > static_cast<int>(road.size())) {
    return std::nullopt;
  }
  return road[stop - 1];
}

}  // namespace

ExpeditionChest ExpeditionChest::read(const Record& record) {
  ExpeditionChest chest{.id = record.id(), .wins = record.integer("location")};
  chest.coins = record.awards("fixed_award");
  for (const char number : {'1', '2', '3', '4', '5'}) {
    Candidate candidate{record.awards(std::string("random_award") + number),
                        record.integer(std::string("weight") + number)};
    // Unused columns have no positive weight and are left out of the draw.
    if (candidate.weight > 0) chest.mystery.push_back(std::move(candidate));
  }
  return chest;
}

ExpeditionStage ExpeditionStage::read(const Record& record) {
  return {.id = record.id<CheckpointId>(),
          .name = record.text("name"),
          .level = record.integer("level"),
          .enemies = readEnemySlots(record)};
}

ExpeditionBand ExpeditionBand::read(const Record& record) {
  constexpr int weaker = 1;
  const int near = record.integer("floor_limit"), far = record.integer("up_limit");
  const int sign = record.integer("direction") == weaker ? -1 : 1;
  // Limits of 50 and 100 become 900 to 950 for a weaker band and 1050 to 1100 for a stronger one;
  // the smaller must come first for the draw. The braces matter: with a list `std::minmax` returns
  // values, with two plain arguments it would return references to temporaries that are gone after
  // this line.
  const auto [low, high] = std::minmax({1000 + sign * near, 1000 + sign * far});
  return {.id = record.id(), .low = low, .high = high};
}

std::vector<RoadStop> roadOf(const Tables& tables) {
  // Each band stands for one enemy, so a new row lengthens the road.
  const int enemies = static_cast<int>(tables.of<ExpeditionBand>().size()) + 1;  // and the boss
  std::vector<RoadStop> road;
  for (int enemy = 1; enemy <= enemies; ++enemy) {
    road.push_back({.enemy = enemy});
    for (const ExpeditionChest& chest : tables.of<ExpeditionChest>()) {
      // Chests follow the enemy whose number is their count of wins. With two bands and a chest at
      // 2 the road is enemy 1, enemy 2, chest, enemy 3, the last being the boss.
      if (chest.wins == enemy) road.push_back({.chest = &chest});
    }
  }
  return road;
}

int enemiesAhead(const Tables& tables, int passed) {
  const auto road = roadOf(tables);
  // `passed` counts stops, not wins, and must not exceed the length of the road.
  return static_cast<int>(std::count_if(road.begin() + passed, road.end(),
                                        [](const RoadStop& stop) { return stop.enemy > 0; }));
}

const ExpeditionStage& stageOf(const Tables& tables, const RoadEnemy& enemy) {
  // Bosses have a table of their own, so a stage's id means something only together with `isBoss`.
  return tables.of<ExpeditionStage>(enemy.isBoss ? ExpeditionStage::bosses : ExpeditionStage::table)
      .at(enemy.stage);
}

Formation formationOf(const Tables& tables, const RoadEnemy& enemy) {
  Formation formation =
      formationOf(tables.of<Monster>("expedition_monster"), stageOf(tables, enemy).enemies);
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    if (!formation[slot]) continue;
    Attributes& attributes = formation[slot]->attributes;
    for (const auto type : {AttributeType::Attack, AttributeType::Defence, AttributeType::Hp}) {
      // At a strength of 900 an attack of 500 becomes 450. No value falls below 1, so hit points
      // can be divided by later.
      attributes[type] = std::max<int64_t>(1, attributes[type] * enemy.strength / 1000);
    }
    // Has to follow the scaling, because the loss is a share of the scaled hit points.
    formation[slot]->lostHp = attributes[AttributeType::Hp] * enemy.lost[slot] / wholeTank;
  }
  return formation;
}

// Adds up the strongest tanks owned, as many as a formation holds, wherever they stand. Taking
// weak tanks out of or into the formation therefore does not change the result, nor do losses and
// boosts.
int64_t expeditionPower(const Tables& tables, const Player& player) {
  std::vector<int64_t> powers;
  for (const auto& [tank, state] : player.get<Garage>().tanks) {
    powers.push_back(fightPower(attributesOf(tables, player, tank)));
  }
  std::sort(powers.begin(), powers.end(), std::greater());
  powers.resize(std::min(powers.size(), formationSlots));
  int64_t sum = 0;
  for (const int64_t power : powers) sum += power;
  return sum;
}

std::vector<RoadEnemy> drawRoad(const Tables& tables, int64_t power, int level, Random& random) {
  const auto distance = [level](const ExpeditionStage& stage) {
    return std::abs(stage.level - level);
  };
  std::vector<const ExpeditionStage*> stages;
  for (const auto& stage : tables.of<ExpeditionStage>()) stages.push_back(&stage);
  // Being stable, the sort leaves stages equally far from the level in the order of the table, so
  // the same random numbers give the same road.
  std::stable_sort(stages.begin(), stages.end(),
                   [&](auto* a, auto* b) { return distance(*a) < distance(*b); });

  std::vector<RoadEnemy> road;
  for (const ExpeditionBand& band : tables.of<ExpeditionBand>()) {
    // Troops of about the player's level, brought to the strength that the road asks for. None is
    // met twice.
    const auto near = std::span(stages).first(std::min(alikeStages, stages.size()));
    // The nearest stages are taken afresh for each band, so that as some drop out the next nearest
    // move up.
    const ExpeditionStage& stage = *random.pick(near);
    // A power of 10000 and a draw of 930 ask for an enemy worth 9300, which `enemyOf` then turns
    // into a strength for this stage.
    road.push_back(
        enemyOf(tables, stage, false, power * random.between(band.low, band.high) / 1000));
    // Goes by name, so the same troops at another level drop out too. `stage` stays valid, as only
    // pointers are removed. The table needs at least as many names as there are bands.
    std::erase_if(stages, [&](auto* other) { return other->name == stage.name; });
  }
  const auto& bosses = tables.of<ExpeditionStage>(ExpeditionStage::bosses).rows();
  // The boss is not drawn: it is the one nearest in level, the first of several. There must be at
  // least one.
  const auto boss = std::min_element(bosses.begin(), bosses.end(),
                                     [&](auto& a, auto& b) { return distance(a) < distance(b); });
  road.push_back(enemyOf(tables, *boss, true, power * bossStrength / 1000));
  return road;
}

int lostBy(const Expedition& run, TankId tank) {
  const auto lost = run.lost.find(tank);
  // Tanks that have not fought have no entry and count as undamaged.
  return lost == run.lost.end() ? 0 : lost->second;
}

Formation expeditionFormation(const Tables& tables, const Player& player,
                              const TankPlaces& places) {
  const auto& run = player.get<Expedition>();
  Formation formation = formationOf(tables, player, places);
  for (auto& fighter : formation) {
    if (!fighter) continue;
    Attributes& attributes = fighter->attributes;
    const auto raise = [&](AttributeType type, Boost boost) {
      // The share is taken from the tank's value before this boost, so several purchases of a kind
      // add up instead of compounding.
      attributes[type] += attributes[type] * boostOf(run, boost) / 100;
    };
    raise(AttributeType::Attack, Boost::Attack);
    raise(AttributeType::Defence, Boost::Defence);
    raise(AttributeType::Hp, Boost::Hp);
    attributes[AttributeType::Critical] += 10 * boostOf(run, Boost::Critical);
    // Undoes the step of 25 per cent, so each purchase is one point of morale.
    attributes[AttributeType::Morale] += boostOf(run, Boost::Morale) / percentOfMorale;
    // Comes after the boost to hit points: a tank raised from 1000 to 1200 that has lost half
    // lacks 600, not 500.
    fighter->lostHp = attributes[AttributeType::Hp] * lostBy(run, fighter->tank) / wholeTank;
  }
  return formation;
}

TankPlaces expeditionTeam(const Player& player) {
  const auto& run = player.get<Expedition>();
  // Until a team has been chosen for the run, the formation from the garage serves.
  return withoutFallen(player,
                       run.team == TankPlaces{} ? player.get<Garage>().formation : run.team);
}

TankPlaces withoutFallen(const Player& player, TankPlaces places) {
  const auto& run = player.get<Expedition>();
  const auto& owned = player.get<Garage>().tanks;
  for (TankId& tank : places) {
    // Only empties the slot, so the others keep their places. Tanks no longer owned go as well,
    // and a slot already empty stays so.
    if (!owned.contains(tank) || hasFallen(run, tank)) tank = {};
  }
  return places;
}

TankPlaces withReserves(const Tables& tables, const Player& player, TankPlaces places) {
  const auto& run = player.get<Expedition>();
  std::vector<std::pair<int64_t, TankId>> reserves;
  for (const auto& [tank, state] : player.get<Garage>().tanks) {
    if (hasFallen(run, tank) || std::ranges::find(places, tank) != places.end()) continue;
    // Each reserve is valued alone, with its boosts and losses, so a badly damaged strong tank may
    // rank behind a weaker whole one.
    reserves.emplace_back(powerLeft(expeditionFormation(tables, player, {tank})), tank);
  }
  std::ranges::sort(reserves, std::greater());
  for (const auto& [power, tank] : reserves) {
    // Searched anew each time, because `inOwnLine` returns a new arrangement in which the empty
    // slots may have moved.
    const auto empty = std::ranges::find(places, TankId{});
    if (empty == places.end()) break;
    *empty = tank;
    places = inOwnLine(tables, places, tank);
  }
  return places;
}

// Expects the very formations that fought, with `places` in the same slots as `own`. Losses are
// replaced, not added to, since the hit points left already reflect earlier ones. The enemy's are
// kept as well, so another attempt meets it as weakened as it was left.
void takeLosses(Expedition& run, const TankPlaces& places, const Formation& own, RoadEnemy& enemy,
                const Formation& other, const BattleReport& report) {
  const auto lostOf = [](const Fighter& fighter, int64_t left) {
    const int64_t full = fighter.attributes[AttributeType::Hp];
    // Only a tank with nothing left gets `wholeTank`; a survivor stays at least one part below it,
    // however little remains.
    if (left <= 0) return wholeTank;
    return static_cast<int>(std::min<int64_t>(wholeTank - 1, (full - left) * wholeTank / full));
  };
  const bool won = report.winner == Side::Attacker;
  // The repair is a share of the full tank, not of the loss: without boosts a tank that lost 50
  // per cent goes on with 30, one that lost 15 with none. A defeat repairs nothing.
  const int repaired = won ? (regained + boostOf(run, Boost::Repair)) * wholeTank / 100 : 0;
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    if (own[slot]) {
      const int lost = lostOf(*own[slot], report.hp[slot]);
      // Fallen tanks are left out of the repair, or a victory would bring them back without a
      // revival.
      run.lost[places[slot]] = lost == wholeTank ? lost : std::max(0, lost - repaired);
    }
    // The report lists the attacker's slots first and the defender's after them.
    if (other[slot]) enemy.lost[slot] = lostOf(*other[slot], report.hp[formationSlots + slot]);
  }
}

int boostStep(Boost boost) {
  return boostSteps[static_cast<size_t>(boost)];
}

int boostOf(const Expedition& run, Boost boost) {
  return run.boosts[static_cast<size_t>(boost)] * boostStep(boost);
}

int64_t boostPrice(const Expedition& run, Boost boost) {
  const auto kind = static_cast<size_t>(boost);
  // The price grows with each purchase of that kind: 80, 160, 240 for one that starts at 80. Other
  // kinds do not affect it.
  return boostPrices[kind] * (run.boosts[kind] + 1);
}

int64_t revivalPrice(const Expedition& run) {
  // One count serves all tanks, so reviving a second one costs 200 after 100 for the first.
  return revivalStep * (run.revivals + 1);
}

std::optional<Refusal> whyNotBeOnExpedition(const Tables& tables, const Player& player, Time) {
  return whyClosed(tables, "expedition", player);
}

std::optional<Refusal> whyNotSetOut(const Tables& tables, const Player& player, Time now) {
  return whyNotUseAttempt(tables, player, player.get<Expedition>().attempts, expeditionTerms, now);
}

std::optional<Refusal> whyNotFight(const Tables& tables, const Player& player, int stop,
                                   const TankPlaces& places) {
  const auto& run = player.get<Expedition>();
  const auto next = nextStop(tables, run, stop);
  // A chest that is next must be dealt with before the following enemy can be fought.
  if (!next || next->chest) return notTheNextStop;
  if (const auto no = whyNotEmbattle(player, places)) return no;
  const bool fallen =
      std::any_of(places.begin(), places.end(), [&](TankId tank) { return hasFallen(run, tank); });
  return fallen ? std::optional(tankHasFallen) : std::nullopt;
}

std::optional<Refusal> whyNotOpenChest(const Tables& tables, const Player& player, int stop) {
  const auto next = nextStop(tables, player.get<Expedition>(), stop);
  return next && next->chest ? std::nullopt : std::optional(notTheNextStop);
}

std::optional<Refusal> whyNotRevive(const Player& player, TankId tank, Time now) {
  const auto& run = player.get<Expedition>();
  if (!player.get<Garage>().tanks.contains(tank)) return tankNotOwned;
  if (!hasFallen(run, tank)) return tankStillFights;
  // The price comes last, so a tank that needs no revival is never refused for want of whisky.
  return whyNotPay(player, AwardType::Whisky, revivalPrice(run), now);
}

std::optional<Refusal> whyNotBoost(const Player& player, Boost boost, Time now) {
  const auto& run = player.get<Expedition>();
  if (run.enemies.empty()) return noExpedition;
  // `at` checks the range, so an invalid boost throws here before `boostPrice` uses it as an index
  // without a check.
  if (run.boosts.at(static_cast<size_t>(boost)) >= boostsOfAKind) return boostComplete;
  return whyNotPay(player, AwardType::Whisky, boostPrice(run, boost), now);
}
