/*
 * Works out how a tank advances: which level comes next, what it costs, what it brings and what
 * stands in the way. The common table holds cost and bonus for each level, while a tank's plan
 * sets its highest level, the kind of iron it pays with and its specials. whyNotAdvance joins
 * these, passing the level found by nextAdvance to advancePrice.
 */
#include "rules/garage/Advancement.h"

#include "rules/Holdings.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"

AdvanceLevel AdvanceLevel::read(const Record& r) {
  return {.id = r.id(),
          .requiredTankLevel = r.integer("tank_level"),
          .open = r.integer<bool>("is_open"),
          .bonus = {r.integer("attack_plus"), r.integer("defense_plus"), r.integer("blood_plus")},
          .silver = r.integer("silver"),
          .material = r.integer("advance_material"),
          .purpleIron = r.integer("purple_iron"),
          .orangeIron = r.integer("orange_iron"),
          .reputation = r.integer("reputation")};
}

AdvanceSpecial AdvanceSpecial::read(const Record& r) {
  return {.id = r.id(),
          .type = r.integer<AttributeType>("type"),
          .amount = r.integer("param"),
          .name = r.text("name")};
}

// A star-up needs its own text because its amount is a tank's id, not a number to show.
std::string AdvanceSpecial::text() const {
  if (type == AttributeType::None) return name;
  if (type == AttributeType::StarUp) return name + "　星级+1";
  return name + "　" + nameOf(type) + "+" + amountText(type, amount);
}

AdvancePlan AdvancePlan::read(const Record& r) {
  AdvancePlan plan{.id = r.id<TankId>(), .maxLevel = r.integer("max_level"), .specials = {}};
  // The columns count from 1 and the array from 0, so the special of level 1 comes from
  // "special_id1" and lies at index 0.
  for (size_t level = 0; level < plan.specials.size(); ++level) {
    plan.specials[level] = r.integer("special_id" + std::to_string(level + 1));
  }
  plan.iron = r.integer<AwardType>("type");
  return plan;
}

// A tank at level 3 gets row 4 if its plan reaches that far and the row is open. A closed row
// stops the tank even below its plan's highest level.
const AdvanceLevel* nextAdvance(const Tables& tables, TankId tank, int advance) {
  const AdvancePlan* plan = tables.of<AdvancePlan>().find(tank);
  if (!plan || advance >= plan->maxLevel) return nullptr;
  const AdvanceLevel* next = tables.of<AdvanceLevel>().find(advance + 1);
  return next && next->open ? next : nullptr;
}

AwardList advancePrice(const AdvancePlan& plan, const AdvanceLevel& level) {
  AwardList price;
  // Leaves out parts that cost nothing, so the price has no entries of 0.
  const auto add = [&](int64_t num, AwardType type) {
    if (num > 0) price.push_back({num, type});
  };
  add(level.silver, AwardType::Silver);
  add(level.material, AwardType::AdvanceMaterial);
  // A level lists amounts for both irons, but the tank pays only the one its plan names, and
  // neither if the plan names none.
  if (plan.iron == AwardType::PurpleIron) add(level.purpleIron, plan.iron);
  if (plan.iron == AwardType::OrangeIron) add(level.orangeIron, plan.iron);
  add(level.reputation, AwardType::Reputation);
  return price;
}

const AdvanceSpecial* advanceSpecial(const Tables& tables, TankId tank, int advance) {
  const AdvancePlan* plan = tables.of<AdvancePlan>().find(tank);
  if (!plan || advance < 1 || advance > static_cast<int>(plan->specials.size())) return nullptr;
  const int special = plan->specials[advance - 1];
  return special ? &tables.of<AdvanceSpecial>().at(special) : nullptr;
}

Attributes advanceBonus(const Tables& tables, TankId tank, int advance) {
  Attributes bonus;
  // Bonuses are per level, so all levels up to this one are summed; at 0 the loop doesn't run and
  // the bonus stays empty. Each level passed must have a row.
  for (int level = 1; level <= advance; ++level) {
    bonus += tables.of<AdvanceLevel>().at(level).bonus;
    const AdvanceSpecial* special = advanceSpecial(tables, tank, level);
    if (!special || special->type == AttributeType::None) continue;
    // A star-up counts as one star; adding its amount would add a tank's id.
    bonus[special->type] += special->type == AttributeType::StarUp ? 1 : special->amount;
  }
  return bonus;
}

std::optional<Refusal> whyNotAdvance(const Tables& tables, const Player& player, TankId tank,
                                     Time now) {
  if (!isOpen(tables, "advance", player.get<Commander>().level)) return featureClosed;
  const auto& tanks = player.get<Garage>().tanks;
  const auto owned = tanks.find(tank);
  if (owned == tanks.end()) return tankNotOwned;
  if (!tables.of<AdvancePlan>().find(tank)) return neverAdvances;
  const AdvanceLevel* next = nextAdvance(tables, tank, owned->second.advance);
  // The tank is known to have a plan here, so a null means that it is at its highest level or that
  // the next one isn't open.
  if (!next) return fullyAdvanced;
  if (owned->second.level < next->requiredTankLevel) return tankLevelTooLow;
  return whyNotPay(player, advancePrice(tables.of<AdvancePlan>().at(tank), *next), now);
}
