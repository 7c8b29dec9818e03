#include "rules/event/EnergyGathering.h"

#include "server/Ladder.h"
#include "server/Request.h"

namespace {

const AwardList& drawMerge(Request& request) {
  return request.random()
      .pick(request.tables().of<EnergyMerge>().rows(), &EnergyMerge::weight)
      .award;
}

Outcome merge(Request& request) {
  const Tables& tables = request.tables();
  Player& player = request.player();
  if (const Outcome no = whyNotMergeEnergy(tables, player, request.now())) return no;
  const EventRun run = energyGathering.run(tables, player, request.now()).value();
  ++editState<JuNengPinHeModel>(player, run).merges;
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

const Feature merging{{"junengpinhe.merge", merge}};
const Leftover merges{energyGathering, mergesReady};

}  // namespace
