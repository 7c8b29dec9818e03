#include "rules/event/Treasury.h"

#include "server/Mail.h"
#include "server/Request.h"

namespace {

constexpr int treasuryMail = 6084;

Outcome invest(Request& request) {
  Player& player = request.player();
  const TreasuryPlan* plan = request.tables().of<TreasuryPlan>().find(request.arg<int>("plan"));
  if (!plan) return notUnderstood;
  if (const Outcome no = whyNotInvest(request.tables(), player, *plan, request.now())) return no;
  const EventRun run = treasury.run(request.tables(), player, request.now()).value();
  if (const Outcome no = request.pay(AwardType::Diamond, plan->price)) return no;
  auto& own = editState<PendraskTreasuryModel>(player, run);
  own.invested += plan->price;
  own.plans[plan->id] = {.paid = dayOf(request.now()), .parts = 1};
  request.grant({{plan->part, AwardType::Diamond, 0}});
  return done;
}

// Pays the instalments that have fallen due since the last visit.
void payParts(Request& request) {
  const int64_t today = dayOf(request.now());
  const auto& own = request.player().get<EachRun<PendraskTreasuryModel>>();
  const auto isDue = [&](const auto& plan) {
    return plan.second.parts < treasuryParts && !isToday(plan.second.paid, request.now());
  };
  if (std::ranges::none_of(own.plans, isDue) && std::ranges::none_of(own.former, isDue) &&
      (!own.before || std::ranges::none_of(own.before->plans, isDue))) {
    return;
  }
  auto& model = request.player().edit<EachRun<PendraskTreasuryModel>>();
  for (auto* plans : {&model.plans, &model.former, model.before ? &model.before->plans : nullptr}) {
    if (!plans) continue;
    for (auto& entry : *plans) {
      if (!isDue(entry)) continue;
      auto& [id, plan] = entry;
      // A day to come was noted by a clock that was wrong.
      const int64_t days = std::max<int64_t>(1, today - plan.paid);
      const auto parts = int(std::min<int64_t>(days, treasuryParts - plan.parts));
      const auto& terms = request.tables().of<TreasuryPlan>().at(id);
      plan.parts += parts, plan.paid = today;
      post(request, request.playerId(), treasuryMail,
           {terms.name, std::to_string(plan.parts), std::to_string(treasuryParts)},
           {{parts * terms.part, AwardType::Diamond, 0}});
    }
  }
}
const Upkeep parts{payParts};

const Feature investing{{"treasury.invest", invest}};

}  // namespace
