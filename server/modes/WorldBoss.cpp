#include "rules/modes/WorldBoss.h"

#include <cmath>
#include <numeric>

#include "rules/Unlocks.h"
#include "server/Attempts.h"
#include "server/Ranking.h"
#include "server/battle/Fights.h"

namespace {

constexpr int awardMail = 6041;
constexpr int background = 12;

// The daily damage of a typical player at this level.
int64_t usualDamage(int level) {
  constexpr std::pair<int, double> steps[] = {{43, 1e6},   {60, 2e6},   {80, 6.6e6}, {100, 9.7e6},
                                              {120, 17e6}, {140, 42e6}, {160, 53e6}, {170, 58e6}};
  const auto* next = std::begin(steps) + 1;
  while (next + 1 != std::end(steps) && next->first < level) ++next;
  const auto& [low, least] = next[-1];
  const auto& [high, most] = next[0];
  return std::llround(std::lerp(least, most, double(level - low) / (high - low)));
}

const Ranking damages{{.name = "world_boss",
                       .closing = Closing::Daily,
                       .hour = bossSleeps,
                       .awards = "boss_award",
                       .mail = awardMail,
                       .competitors = {.count = 500,
                                       .lowest = 43,
                                       .highest = 166,
                                       .score = usualDamage,
                                       .from = hours(24 + bossWakes - bossSleeps)}}};

Outcome fightBoss(Request& request) {
  const Tables& tables = request.tables();
  Player& player = request.player();
  const Time now = request.now();
  if (const Outcome no = whyNotFightBoss(tables, player, now)) return no;
  FightRecord record{
      .type = BattleType::WorldBoss,
      .background = background,
      .attacker = sideOf(request, request.playerId()),
      .defender = {.level = player.get<Commander>().level,
                   .formation = bossFormation(tables, player.get<Commander>().level, now)}};
  record.defender.name = "世界BOSS " + tables.of<TankModel>().at(bossTank(now)).name;
  boost(record.attacker.formation, bossBoost(player, now));
  const BattleReport report = fightOut(request, record);
  const auto own = report.damage.begin();
  const int64_t damage = std::accumulate(own, own + formationSlots, int64_t{0});
  player.edit<WorldBoss>().attempts.spend(bossTerms, now);
  damages.add(request, request.playerId(), damage);
  const int64_t place = damages.placeOf(request, request.playerId()).value_or(0);
  request.announce(Act::FoughtWorldBoss, place);
  request.answer("damage", damage);
  request.answer("place", place);
  return done;
}

Outcome boostTanks(Request& request) {
  Player& player = request.player();
  if (const Outcome no = whyNotBoostAtBoss(request.tables(), player, request.now())) return no;
  if (const Outcome no = request.pay(AwardType::Diamond, bossBoostPrice)) return no;
  player.edit<WorldBoss>().boosts.add(request.now());
  request.announce(Act::BoostedAtWorldBoss);
  return done;
}

// The player has seen today's announcement of the boss.
Outcome announced(Request& request) {
  request.player().edit<WorldBoss>().announced = dayOf(request.now());
  return done;
}

const Feature boss{{"world_boss.fight", fightBoss},
                   {"world_boss.boost", boostTanks},
                   {"world_boss.buy_attempt", buyAttempt<WorldBoss, bossTerms>},
                   {"world_boss.announced", announced}};

}  // namespace
