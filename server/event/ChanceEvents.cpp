#include "rules/Tally.h"
#include "rules/event/Assembly.h"
#include "rules/event/EnergyGathering.h"
#include "rules/event/EventRefusals.h"
#include "rules/event/IronMineDig.h"
#include "rules/event/LuckyCat.h"
#include "server/Ladder.h"

// Events of a single button: a chance, a step, a merge, a dig.

namespace {

Outcome takeChance(Request& request) {
  Player& player = request.player();
  if (const Outcome no = whyNotTakeChance(request.tables(), player, request.now())) return no;
  const EventRun run = luckyCat.run(request.tables(), player, request.now()).value();
  const auto& chance =
      request.tables().of<LuckyChance>().rows()[size_t(stateOf<LuckyCat>(player, run).taken)];
  if (const Outcome no = request.pay(AwardType::Diamond, chance.price)) return no;
  constexpr int64_t lowBandOfTen = 8;  // draws of ten that pay the lowest band
  const int64_t luck = request.random().between(1, 10);
  const auto& band = chance.bands[luck <= lowBandOfTen ? 0 : size_t(luck - lowBandOfTen)];
  const int64_t gained = request.random().between(band.least, band.most);
  ++editState<LuckyCat>(player, run).taken;
  request.grant({{gained, AwardType::Diamond, 0}});
  return done;
}

struct StepAward {
  AwardList award;
  bool twice = false;  // the drawn part
};

StepAward drawFor(Request& request, const AssemblyStep& step) {
  const auto& drawn =
      request.random().pick(request.tables().of<AssemblyAward>().rows(), &AssemblyAward::weight);
  StepAward result{drawn.award, request.random().between(1, drawn.once + drawn.twice) > drawn.once};
  if (result.twice) {
    for (AwardEntry& entry : result.award) entry.num *= 2;
  }
  add(result.award, {{step.silver, AwardType::Silver, 0}});
  return result;
}

Outcome assemble(Request& request) {
  const Tables& tables = request.tables();
  Player& player = request.player();
  const auto run = assembly.run(tables, player, request.now());
  if (!run) return eventOver;
  const auto& steps = tables.of<AssemblyStep>().rows();
  const auto next = size_t(stateOf<Assembly>(player, *run).steps);
  if (next >= steps.size()) return attemptsUsedUp;
  const AssemblyStep& step = steps[next];
  const bool marched = assemblyEnergy(player, *run) >= step.energy;
  // A player who has gathered the energy by now pays no diamonds, even if the client offered to.
  if (!marched) {
    if (!request.arg<bool>("pay", false)) return goalNotReached;
    if (const Outcome no = request.pay(AwardType::Diamond, step.diamonds)) return no;
  }
  auto& own = editState<Assembly>(player, *run);
  ++own.steps;
  if (marched) own.energy += step.energy;
  const StepAward drawn = drawFor(request, step);
  if (drawn.twice) request.answer("twice", true);
  request.grant(drawn.award);
  return done;
}

AwardList stepsReached(Request& request, const Player& player, const EventRun& run) {
  const auto& steps = request.tables().of<AssemblyStep>().rows();
  int64_t energy = assemblyEnergy(player, run);
  AwardList left;
  for (auto next = size_t(stateOf<Assembly>(player, run).steps);
       next < steps.size() && energy >= steps[next].energy; ++next) {
    energy -= steps[next].energy;
    add(left, drawFor(request, steps[next]).award);
  }
  return left;
}

const AwardList& drawMerge(Request& request) {
  return request.random()
      .pick(request.tables().of<EnergyMerge>().rows(), &EnergyMerge::weight)
      .award;
}

Outcome merge(Request& request) {
  const Tables& tables = request.tables();
  Player& player = request.player();
  const auto run = energyGathering.run(tables, player, request.now());
  if (!run) return eventOver;
  if (gatheredEnergy(tables, player, *run) < energyOfMerge(tables)) return goalNotReached;
  ++editState<JuNengPinHeModel>(player, *run).merges;
  request.grant(drawMerge(request));
  return done;
}

AwardList mergesReady(Request& request, const Player& player, const EventRun& run) {
  const int64_t need = energyOfMerge(request.tables());
  AwardList left;
  for (int64_t energy = gatheredEnergy(request.tables(), player, run); energy >= need;
       energy -= need) {
    add(left, drawMerge(request));
  }
  return left;
}

Outcome dig(Request& request) {
  Player& player = request.player();
  const auto run = ironMineDig.run(request.tables(), player, request.now());
  if (!run) return eventOver;
  const IronMine* mine = request.tables().of<IronMine>().find(request.arg<int>("mine"));
  if (!mine) return notUnderstood;
  if (stateOf<IronMineDig>(player, *run).digs.today(request.now()) >= digsPerDay) return noDigsLeft;
  if (const Outcome no = request.pay(AwardType::Diamond, mine->price)) return no;
  const auto& weights = mine->weights;
  const int& drawn = request.random().pick(weights, [](int weight) { return weight; });
  const AwardEntry found = mine->find(int(&drawn - weights.data()) + 1);
  auto& own = editState<IronMineDig>(player, *run);
  own.digs.add(request.now());
  own.mine = mine->id, own.doublings = 0, own.found = found.num;
  request.grant({found});
  return done;
}

Outcome doubleFind(Request& request) {
  Player& player = request.player();
  const auto run = ironMineDig.run(request.tables(), player, request.now());
  if (!run) return eventOver;
  const IronMineDig before = stateOf<IronMineDig>(player, *run);
  if (before.mine == 0) return nothingToDouble;
  const auto& steps = request.tables().of<IronMineDoubling>().at(before.mine);
  const auto step = size_t(before.doublings);
  if (const Outcome no = request.pay(AwardType::Diamond, steps.prices[step])) return no;
  auto& own = editState<IronMineDig>(player, *run);
  const bool lucky = request.random().between(1, 1000) <= steps.chances[step];
  if (lucky) {
    AwardEntry more = request.tables().of<IronMine>().at(before.mine).find(1);
    more.num = before.found;
    request.grant({more});
    own.found *= 2;
    ++own.doublings;
  }
  if (!lucky || own.doublings == mostDoublings) own.mine = 0;
  request.answer("lucky", lucky);
  return done;
}

const Feature events{{"lucky_cat.take", takeChance},
                     {"assembly.step", assemble},
                     {"junengpinhe.merge", merge},
                     {"iron_mine.dig", dig},
                     {"iron_mine.double", doubleFind}};
const Leftover steps{assembly, stepsReached}, merges{energyGathering, mergesReady};

}  // namespace
