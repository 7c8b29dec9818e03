#include "rules/battle/BattleAdvice.h"

#include <algorithm>

#include "rules/data/Tables.h"

BattleAdvice BattleAdvice::read(const Record& r) {
  BattleAdvice advice{
      .id = r.id(), .lowestLevel = r.integer("min"), .highestLevel = r.integer("max"), .ways = {}};
  for (size_t i = 0; i < advice.ways.size(); ++i) {
    const std::string number = std::to_string(i + 1);
    advice.ways[i] = {r.text("name" + number), r.integer<ModuleType>("link" + number)};
  }
  return advice;
}

const BattleAdvice& adviceFor(const Tables& tables, int level) {
  // Commanders beyond the last band need what it advises too.
  const auto& bands = tables.of<BattleAdvice>().rows();
  const auto band = std::find_if(bands.begin(), bands.end(), [level](const BattleAdvice& advice) {
    return level <= advice.highestLevel;
  });
  return band == bands.end() ? bands.back() : *band;
}
