#include "server/Fights.h"

#include "rules/TankStrength.h"

FightSide sideOf(Request& request, PlayerId id) {
  const Player& player = request.player(id);
  const auto& commander = player.get<Commander>();
  return {commander.name, commander.level, commander.head, formationOf(request.tables(), player)};
}

FightSide sideOf(const Table<Monster>& monsters, const EnemySlots& slots, std::string name,
                 int level) {
  return {std::move(name), level, 0, formationOf(monsters, slots)};
}

BattleReport fightOut(Request& request, FightRecord& record, FightId* number) {
  record.seed = request.random().next() >> 1;  // messages hold signed numbers
  BattleReport report = fight(request.tables(), record);
  const FightId kept = request.keepFight(record);
  if (number) *number = kept;
  request.answer("fightId", kept);
  request.answer("fight", record);
  return report;
}

namespace {

Outcome watch(Request& request) {
  const auto record = request.findFight<FightRecord>(request.arg<FightId>("fight"));
  if (!record) return fightForgotten;
  request.answer("fight", *record);
  return done;
}

const Feature fights{{"fight.watch", watch}};

}  // namespace
