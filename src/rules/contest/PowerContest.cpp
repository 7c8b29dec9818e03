#include "rules/contest/PowerContest.h"

const TimedEvent powerContest{"power_contest"};

PowerMilestone PowerMilestone::read(const Record& record) {
  const auto power = record.integer<int64_t>("fightpower");
  return {.id = record.id(),
          .power = power,
          .award = record.awards("award"),
          .title = "战力达到" + std::to_string(power / 10'000) + "万"};
}

const Ladder<PowerMilestone> powerMilestones{
    {.name = "power_contest", .event = &powerContest, .ranked = true},
    [](const Tables& tables, const Player& player, const PowerMilestone& row, Time now) {
      const auto run = powerContest.run(tables, player, now);
      return Progress{run ? stateOf<PowerContest>(player, *run).best : 0, row.power};
    }};
