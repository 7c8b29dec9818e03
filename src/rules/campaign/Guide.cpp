/*
 * Reads the guide's tables, decides when an introduction is due and sets up the guide's two
 * scripted battles. Both sides of a battle take their units from the same monster table, and the
 * player's side bears the commander's own name, level and head. `staged` then fights the battle
 * with one seed after the other until its course fits the story, and returns the record with that
 * seed, not the report.
 */
#include "rules/campaign/Guide.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/Unlocks.h"
#include "rules/battle/Monster.h"
#include "rules/campaign/Campaign.h"
#include "rules/garage/Advancement.h"

template struct SectionOf<Guide>;

namespace {

// The first seed whose battle takes that course: a change of the rules can't spoil the scene.
template <class Course>
FightRecord staged(const Tables& tables, FightRecord fight, Course course) {
  // Tries the seeds 1 to 1999 in order, so the same input ends at the same seed. `::` is needed
  // because the parameter `fight` hides the function.
  for (fight.seed = 1; fight.seed < 2000; ++fight.seed) {
    if (course(::fight(tables, fight))) return fight;
  }
  // Reached if no seed fits, which a change to the units' values or to the conditions below can
  // bring about.
  throw std::logic_error("no battle of the guide goes as the story wants");
}

FightSide side(const Tables& tables, std::string name, int level, const EnemySlots& units) {
  return {.name = std::move(name),
          .level = level,
          .formation = formationOf(tables.of<Monster>("new_user_guide_monster"), units)};
}

FightSide own(const Tables& tables, const Player& player, const EnemySlots& units) {
  const auto& commander = player.get<Commander>();
  // `::` names the function: the new variable already hides it within its own initializer.
  FightSide side = ::side(tables, commander.name, commander.level, units);
  side.head = commander.head;
  side.player = commander.id;
  return side;
}

EnemySlots units(const std::array<int, formationSlots>& ids) {
  EnemySlots slots;
  // The position in the list is the slot, so the order of the ids decides who stands where.
  for (size_t slot = 0; slot < slots.size(); ++slot) slots[slot] = UnitId{ids[slot]};
  return slots;
}

}  // namespace

GuideLine GuideLine::read(const Record& r) {
  return {.id = r.id(),
          .step = r.integer("step"),
          .key = r.text("step_key"),
          .isSpoken = r.integer("type") == 1,
          .onTheRight = r.integer("role_pos") == 2,
          .figure = r.text("role_res"),
          .speaker = r.text("role_name"),
          .text = r.text("context"),
          .arrow = r.integer("arrow_direc"),
          .isPlayed = r.integer<bool>("is_perform"),
          .screen = r.text("screen"),
          .node = r.text("node"),
          .leadsTo = r.integer<ModuleType>("module")};
}

Introduction Introduction::read(const Record& r) {
  return {.id = r.id(),
          .after = r.integer<CheckpointId>("checkpoint"),
          .afterDefeat = r.integer<bool>("after_defeat"),
          .module = r.integer<ModuleType>("module"),
          .figure = r.text("role_res"),
          .speaker = r.text("role_name"),
          .text = r.text("context")};
}

bool Introduction::isDue(const Tables& tables, const Player& player, Time now) const {
  // Rows told after a defeat don't come due by progress.
  if (afterDefeat) return false;
  // Advancing has its own test: `after` and the unlock aren't looked at, and one tank of the
  // formation that meets no refusal is enough. Empty slots hold id 0 and are skipped.
  if (module == ModuleType::Advance) {
    const auto& formation = player.get<Garage>().formation;
    return std::ranges::any_of(formation, [&](TankId tank) {
      return tank != TankId{} && !whyNotAdvance(tables, player, tank, now);
    });
  }
  // An empty mailbox holds the row back even if its checkpoint is won.
  if (module == ModuleType::Mail && player.get<Mailbox>().mails.empty()) return false;
  // Without a module, or if `unlockOf` gives null, only the checkpoint counts.
  const Unlock* unlock = module == ModuleType::None ? nullptr : unlockOf(tables, module);
  return isCleared(player.get<CampaignProgress>(), after) &&
         (!unlock || unlock->isOpen(player.get<Commander>().level));
}

FightRecord nightAttack(const Tables& tables, const Player& player) {
  const FightRecord fight{.place = "夜袭",
                          .background = 11,
                          .attacker = own(tables, player, units({14, 12, 13, 2, 3, 4})),
                          .defender = side(tables, "无番号车队", 30, units({5, 9, 10, 6, 7, 8}))};
  // The attacker's slots come first in `hp`: the win must come in one round, with all of them
  // above 0.
  return staged(tables, fight, [](const BattleReport& report) {
    return report.winner == Side::Attacker && report.rounds == 1 &&
           std::all_of(report.hp.begin(), report.hp.begin() + formationSlots,
                       [](int64_t hp) { return hp > 0; });
  });
}

FightRecord fogBattle(const Tables& tables, const Player& player) {
  const FightRecord fight{.place = "雾",
                          .background = 12,
                          .attacker = own(tables, player, units({2, 1, 0, 3, 4, 0})),
                          .defender = side(tables, "？？？", 30, units({5, 11, 0, 6, 0, 0}))};
  return staged(tables, fight, [](const BattleReport& report) {
    // The defender's slots follow the attacker's. Those of units 5 and 6, slots 0 and 3, must be
    // down although their side wins, so of the three units named above only 11 in slot 1 can be
    // left.
    const auto* enemies = report.hp.data() + formationSlots;
    return report.winner == Side::Defender && enemies[0] <= 0 && enemies[3] <= 0;
  });
}
