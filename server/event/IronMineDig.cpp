#include "rules/event/IronMineDig.h"

#include "server/Request.h"

namespace {

Outcome dig(Request& request) {
  Player& player = request.player();
  const IronMine* mine = request.tables().of<IronMine>().find(request.arg<int>("mine"));
  if (!mine) return notUnderstood;
  if (const Outcome no = whyNotDig(request.tables(), player, *mine, request.now())) return no;
  const EventRun run = ironMineDig.run(request.tables(), player, request.now()).value();
  if (const Outcome no = request.pay(AwardType::Diamond, mine->price)) return no;
  const auto& weights = mine->weights;
  const int& drawn = request.random().pick(weights, [](int weight) { return weight; });
  const AwardEntry found = mine->find(int(&drawn - weights.data()) + 1);
  auto& own = editState<IronMineDig>(player, run);
  own.digs.add(request.now());
  own.mine = mine->id, own.doublings = 0, own.found = found.num;
  request.grant({found});
  return done;
}

Outcome doubleFind(Request& request) {
  Player& player = request.player();
  if (const Outcome no = whyNotDouble(request.tables(), player, request.now())) return no;
  const EventRun run = ironMineDig.run(request.tables(), player, request.now()).value();
  const IronMineDig before = stateOf<IronMineDig>(player, run);
  const auto& steps = request.tables().of<IronMineDoubling>().at(before.mine);
  const auto step = size_t(before.doublings);
  const int chance = steps.chances[step];
  if (const Outcome no = request.pay(AwardType::Diamond, steps.prices[step], chance)) return no;
  auto& own = editState<IronMineDig>(player, run);
  const bool lucky = request.random().between(1, 1000) <= chance;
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

const Feature digging{{"iron_mine.dig", dig}, {"iron_mine.double", doubleFind}};

}  // namespace
