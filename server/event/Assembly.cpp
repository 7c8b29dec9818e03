#include "rules/event/Assembly.h"

#include "server/Ladder.h"
#include "server/Request.h"

namespace {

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
  const bool pays = request.arg<bool>("pay", false);
  if (const Outcome no = whyNotAssemble(tables, player, pays, request.now())) return no;
  const EventRun run = assembly.run(tables, player, request.now()).value();
  const AssemblyStep& step = *nextStep(tables, player, run);
  // A player who has gathered the energy by now pays no diamonds, even if the client offered to.
  const bool marched = assemblyEnergy(player, run) >= step.energy;
  if (!marched) {
    if (const Outcome no = request.pay(AwardType::Diamond, step.diamonds)) return no;
  }
  auto& own = editState<Assembly>(player, run);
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

const Feature steps{{"assembly.step", assemble}};
const Leftover stepsLeft{assembly, stepsReached};

}  // namespace
