#include "server/Fights.h"

#include "rules/TankStrength.h"

FightSide sideOf(Request& request, PlayerId id) {
  const Player& player = request.player(id);
  const auto& commander = player.get<Commander>();
  return {commander.name, commander.level, commander.head, formationOf(request.tables(), player)};
}

FightSide sideOf(const Table<Monster>& monsters, const EnemySlots& slots, std::string name, int level) {
  return {std::move(name), level, 0, formationOf(monsters, slots)};
}

BattleReport fightOut(Request& request, FightRecord& record) {
  record.seed = request.random().next();
  BattleReport report = fight(request.tables(), record);
  request.answer("fightId", request.keepFight(record));
  request.answer("fight", record);
  return report;
}
