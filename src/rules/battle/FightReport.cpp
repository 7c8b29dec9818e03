#include "rules/battle/FightReport.h"

#include "rules/data/Tables.h"

FightReport FightReport::read(const Record& r) {
  return {.id = r.id(),
          .won = r.text("win_content"),
          .lost = r.text("fail_content"),
          .channel = r.integer("channel")};
}

namespace {

// "阿登战役" and "柏林会战", which the texts follow with the word "战役".
std::string withoutBattle(std::string name) {
  for (const std::string_view word : {"战役", "会战"}) {
    if (name.ends_with(word)) name.erase(name.size() - word.size());
  }
  return name;
}

// Each text numbers them its own way.
std::vector<std::string> parametersOf(const FightRecord& fight, bool won) {
  const std::string &who = fight.attacker.name, &foe = fight.defender.name;
  switch (fight.type) {
    case BattleType::Arena:
    case BattleType::Drill:
      return {who, foe};
    case BattleType::LegionBattle:
      return {who, foe, fight.gain};
    case BattleType::MinePlunder:
      if (won) return {who, fight.place, foe, fight.gain};
      return {who, foe, fight.place};
    case BattleType::ClassicBattle:
      return {who, withoutBattle(fight.place)};
    case BattleType::Expedition:
      return {who, won ? fight.place : "第" + fight.place};
    default:
      return {who, fight.place};
  }
}

}  // namespace

std::optional<SharedReport> reportOf(const Tables& tables, const FightRecord& fight, bool won) {
  const FightReport* row = tables.of<FightReport>().find(static_cast<int>(fight.type));
  if (!row) return std::nullopt;
  // The world boss has one text for all its fights.
  const std::string& markup = won && !row->won.empty() ? row->won : row->lost;
  return SharedReport{markup, parametersOf(fight, won), row->channel};
}
