/*
 * Reads the mines and their doubling steps, works out what a dig finds and says why a dig or a
 * doubling is refused. Both checks look for a run of the event first, then at the player's state
 * in that run, and at the price last.
 */
#include "rules/event/IronMineDig.h"

#include "rules/Holdings.h"

const TimedEvent ironMineDig{"iron_mine_dig"};

IronMine IronMine::read(const Record& r) {
  IronMine mine{.id = r.id(), .price = r.integer<int64_t>("price")};
  for (int i = 0; i < digOutcomes; ++i)
    mine.weights[size_t(i)] = r.integer("weight" + std::to_string(i + 1));
  return mine;
}

AwardEntry IronMine::find(int outcome) const {
  constexpr AwardEntry usualFinds[] = {
      {15, AwardType::BlueIron, 0}, {9, AwardType::PurpleIron, 0}, {15, AwardType::OrangeIron, 0}};
  constexpr std::array<int64_t, digOutcomes> percentOfUsual{500, 300, 250, 200, 150,
                                                            100, 80,  65,  50,  35};
  // The mine's id must be 1 to 3 and the outcome 1 to 10, as both become indexes unchecked.
  AwardEntry found = usualFinds[id - 1];
  // Adding 99 rounds up: 9 at 35 percent gives 315, and 414 / 100 is 4.
  found.num = (found.num * percentOfUsual[size_t(outcome) - 1] + 99) / 100;
  return found;
}

IronMineDoubling IronMineDoubling::read(const Record& r) {
  IronMineDoubling doubling{.id = r.id()};
  for (int i = 0; i < mostDoublings; ++i) {
    const std::string number = std::to_string(i + 1);
    doubling.prices[size_t(i)] = r.integer<int64_t>("price" + number);
    doubling.chances[size_t(i)] = r.integer("weight" + number);
  }
  return doubling;
}

std::optional<Refusal> whyNotDig(const Tables& tables, const Player& player, const IronMine& mine,
                                 Time now) {
  const auto run = ironMineDig.run(tables, player, now);
  if (!run) return eventOver;
  if (stateOf<IronMineDig>(player, *run).digs.today(now) >= digsPerDay) return noDigsLeft;
  return whyNotPay(player, AwardType::Diamond, mine.price, now);
}

std::optional<Refusal> whyNotDouble(const Tables& tables, const Player& player, Time now) {
  const auto run = ironMineDig.run(tables, player, now);
  if (!run) return eventOver;
  const auto& own = stateOf<IronMineDig>(player, *run);
  if (own.mine == 0) return nothingToDouble;
  // Doubling rows share their ids with the mines. `doublings` counts the steps done, so 0 picks
  // the first price; it must be below mostDoublings here.
  const auto& steps = tables.of<IronMineDoubling>().at(own.mine);
  return whyNotPay(player, AwardType::Diamond, steps.prices[size_t(own.doublings)], now);
}
