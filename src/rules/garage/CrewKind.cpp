#include "rules/garage/CrewKind.h"

#include "rules/data/Tables.h"

template class Table<CrewKind>;

const char* nameOf(CrewPosition position) {
  static constexpr std::array names = {"",       "将领",   "炮手",    "主驾驶员",
                                       "装填手", "驾驶员", "经验乘员"};
  return names.at(static_cast<size_t>(position));
}

CrewKind CrewKind::read(const Record& r) {
  return {.id = r.id<CrewId>(),
          .name = r.text("name"),
          .position = r.integer<CrewPosition>("type"),
          .quality = r.integer<QualityType>("quality"),
          .initial = {r.integer("attack"), r.integer("defense"), r.integer("blood")},
          .exp = r.integer<int64_t>("exp"),
          .catalogueType = r.integer<AttributeType>("tujian_type"),
          .catalogueAmount = r.integer("tujian_val")};
}

CrewLevel CrewLevel::read(const Record& r) {
  const auto scale = [&](const std::string& name) {
    Scale scale;
    for (size_t i = 0; i < scale.next.size(); ++i) {
      const std::string quality = std::to_string(i + 1);
      scale.next[i] = r.integer<int64_t>(name + "_exp_" + quality);
      scale.total[i] = r.integer<int64_t>(name + "_exp_sum_" + quality);
    }
    return scale;
  };
  return {.id = r.id(), .generals = scale("jiang"), .others = scale("za")};
}

const CrewLevel& crewLevel(const Tables& tables, const CrewKind& kind, int64_t exp) {
  const auto& levels = tables.of<CrewLevel>().rows();
  const auto next = std::upper_bound(
      levels.begin(), levels.end(), exp,
      [&](int64_t gathered, const CrewLevel& level) { return gathered < level.total(kind); });
  return *std::prev(next);
}
