/*
 * Runs the arming of the two armament kinds, each with its own level and price tables. whyNotArm
 * checks level, caps and price, arm rolls the dice and yields a change relative to the current
 * values, and replaceArmament adds that change to the state. Between the two the change waits in
 * ArmamentState, and all zeros there mean that nothing is offered. The values count for a tank
 * only through armamentBonus, which looks at the one place in the formation that the armament is
 * set to.
 */
#include "rules/garage/Armament.h"

#include <algorithm>
#include <string>

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Random.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"

namespace {

const Tables::Shared<ArmamentLevel> levelTables{"armed_forces_1", "armed_forces_2"};
const Tables::Shared<ArmamentPrice> priceTables{"armed_forces_consume_1", "armed_forces_consume_2"};

// The number of the kind ends the table's name: Force is 1, so its levels are in "armed_forces_1".
template <class Row>
const Table<Row>& tableOf(const Tables& tables, const char* name, ArmamentKind kind) {
  return tables.of<Row>(name + std::to_string(static_cast<int>(kind)));
}

// Values may lie above their caps, so this asks for at least the cap in all three, not for
// equality.
bool isFull(const ArmedValues& values, const ArmamentLevel& level) {
  return std::equal(values.begin(), values.end(), level.cap.begin(), std::greater_equal<>());
}

// One roll decides whether all three values rise or fall together; then each gets its own amount
// from its own range. Values never drop below 0.
ArmedValues armOnce(const ArmamentLevel& level, const ArmedValues& values, Random& random) {
  // Chances are in thousandths: 250 succeeds on rolls 1 to 250, 1000 on every roll and 0 on none.
  const auto happens = [&](int chance) { return random.between(1, 1000) <= chance; };
  const bool isFirst = values == ArmedValues{};
  const bool rises = happens(isFirst ? level.firstRiseChance : level.riseChance);
  ArmedValues after = values;
  for (size_t i = 0; i < values.size(); ++i) {
    const auto [low, high] = rises ? level.rise[i] : level.fall[i];
    const int64_t amount = random.between(low, high);
    after[i] = std::max<int64_t>(0, values[i] + (rises ? amount : -amount));
    // Passing the cap is allowed unless this second roll, made only when a value is above it,
    // holds the value back.
    if (after[i] > level.cap[i] && happens(level.capChance)) {
      // With a cap of 100, a step from 90 to 110 ends at 100. A value already above the cap
      // doesn't gain but isn't cut down to it either: from 120, a rise to 130 ends at 120 and a
      // fall to 110 stays 110.
      after[i] = std::max(std::min(values[i], after[i]), level.cap[i]);
    }
  }
  return after;
}

}  // namespace

const std::array<AttributeType, 3>& attributesOf(ArmamentKind kind) {
  using enum AttributeType;
  // Static, because a reference to one of them is returned. The order must match the columns in
  // ArmamentLevel::read, since values are paired with attributes by index.
  static constexpr std::array<AttributeType, 3> force = {Attack, Defence, Hp},
                                                precision = {Resistance, Hit, CriticalArmour};
  return kind == ArmamentKind::Force ? force : precision;
}

ArmamentLevel ArmamentLevel::read(const Record& r) {
  using Names = std::array<std::string, 3>;
  // Both kinds share this reader; whether the row has an "attack" column tells which names to use.
  const Names names = r.findInteger("attack")
                          ? Names{"attack", "defense", "blood"}
                          : Names{"crit_reduction", "hit_plus", "crit_hurt_reduction"};
  ArmamentLevel level{};
  level.id = r.id();
  level.riseChance = r.integer("up_chance");
  for (size_t i = 0; i < names.size(); ++i) {
    level.cap[i] = r.integer<int64_t>(names[i]);
    level.rise[i] = {r.integer("up_min_" + names[i]), r.integer("up_max_" + names[i])};
    level.fall[i] = {r.integer("down_min_" + names[i]), r.integer("down_max_" + names[i])};
  }
  level.capChance = r.integer("gt_max_val_chance");
  level.firstRiseChance = r.integer("special_up_chance");
  return level;
}

ArmamentPrice ArmamentPrice::read(const Record& r) {
  const auto part = [&](const char* field, AwardType type) {
    return AwardEntry{r.integer<int64_t>(field), type, 0};
  };
  return {.id = r.id(),
          .commanderLevel = r.integer("level"),
          .modes = {{{part("technology_hammer_1", AwardType::TechBook)},
                     {part("technology_hammer_2", AwardType::TechBook),
                      part("silver_2", AwardType::Silver)},
                     {part("technology_hammer_3", AwardType::TechBook),
                      part("diamond_3", AwardType::Diamond)}}}};
}

// Kinds start at 1, the array at 0.
const ArmamentState& armamentOf(const Player& player, ArmamentKind kind) {
  return player.get<Armaments>().kinds.at(static_cast<size_t>(kind) - 1);
}

const ArmamentLevel& levelOf(const Tables& tables, ArmamentKind kind, int level) {
  return tableOf<ArmamentLevel>(tables, "armed_forces_", kind).at(level);
}

const ArmamentPrice& priceOf(const Tables& tables, ArmamentKind kind, int level) {
  return tableOf<ArmamentPrice>(tables, "armed_forces_consume_", kind).at(level);
}

// The price row of level 1 holds the first commander's level required; later rows may ask for
// more, which whyNotArm checks.
int openLevel(const Tables& tables, ArmamentKind kind) {
  return priceOf(tables, kind, 1).commanderLevel;
}

AwardList armingPrice(const ArmamentPrice& price, int mode, int count) {
  // A copy, so that multiplying leaves the table's row as it is. Five armings at 200 silver come
  // to 1000.
  AwardList sum = price.modes.at(static_cast<size_t>(mode) - 1);
  for (AwardEntry& entry : sum) entry.num *= count;
  return sum;
}

std::optional<Refusal> whyNotArm(const Tables& tables, const Player& player, ArmamentKind kind,
                                 int mode, int count, Time now) {
  const ArmamentState& state = armamentOf(player, kind);
  const ArmamentPrice& price = priceOf(tables, kind, state.level);
  if (player.get<Commander>().level < price.commanderLevel) return featureClosed;
  // Only the last level can stay full.
  if (isFull(state.values, levelOf(tables, kind, state.level))) return armamentComplete;
  return whyNotPay(player, armingPrice(price, mode, count), now);
}

std::optional<Refusal> whyNotReplace(const ArmamentState& state) {
  if (state.change == ArmedValues{}) return nothingToReplace;
  return std::nullopt;
}

// Each arming starts from the best values so far, so a fall is dropped and the next one tries
// again from there. From 100, steps of +10, -5 and +20 lead to 110, 105 and 130, a change of +30.
// It stops early once all caps are reached, and the count returned tells how many armings were
// made.
Arming arm(const ArmamentLevel& level, const ArmedValues& values, int count, Random& random) {
  ArmedValues best = values, last = values;
  int made = 0;
  for (; made < count && !isFull(best, level); ++made) {
    last = armOnce(level, best, random);
    const bool isRise = std::equal(last.begin(), last.end(), best.begin(), std::greater_equal<>());
    if (isRise) best = last;
  }
  // After any gain the best values are offered, even if the last arming was a fall. Otherwise
  // `last` still holds that fall, and the change comes out negative.
  if (best != values) last = best;
  for (size_t i = 0; i < last.size(); ++i) last[i] -= values[i];
  return {last, made};
}

void replaceArmament(const Tables& tables, ArmamentKind kind, ArmamentState& state) {
  for (size_t i = 0; i < state.values.size(); ++i) state.values[i] += state.change[i];
  // Cleared so that the same change can't be taken over twice.
  state.change = {};
  const auto& levels = tableOf<ArmamentLevel>(tables, "armed_forces_", kind);
  // Values carry over into the next level, and one call rises by one level at most. Without a next
  // row the level stays, full for good.
  if (isFull(state.values, levels.at(state.level)) && levels.find(state.level + 1)) ++state.level;
}

Attributes armamentBonus(const Tables&, const Player& player, TankId tank) {
  const Armaments& armaments = player.get<Armaments>();
  Attributes bonus;
  if (player.get<Garage>().formation.at(static_cast<size_t>(armaments.slot) - 1) != tank) {
    return bonus;
  }
  for (const auto kind : {ArmamentKind::Force, ArmamentKind::Precision}) {
    const auto& attributes = attributesOf(kind);
    for (size_t i = 0; i < attributes.size(); ++i) {
      bonus[attributes[i]] += armamentOf(player, kind).values[i];
    }
  }
  return bonus;
}
