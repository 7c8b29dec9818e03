#include "service/ExtractionCardService.h"

#include "manager/Game.h"
#include "rules/Holdings.h"

namespace {

std::set<TankId> ownTanks() {
  std::set<TankId> tanks;
  for (const auto& [tank, state] : user().get<Garage>().tanks) tanks.insert(tank);
  return tanks;
}

std::set<size_t> newAmong(const AwardList& awards, std::set<TankId> known) {
  std::set<size_t> places;
  for (size_t i = 0; i < awards.size(); ++i) {
    if (awards[i].type == AwardType::Tank && known.insert(TankId{awards[i].id}).second) {
      places.insert(i);
    }
  }
  return places;
}

}  // namespace

PendingReply recruit(RecruitCard card, Draw draw, std::function<void(const DrawResult&)> done) {
  return requests().send("recruit.draw", {{"card", card}, {"draw", draw}},
                         [=, known = ownTanks()](const Reply& reply) {
                           const AwardList awards = reply.awards();
                           done({card, draw, awards, newAmong(awards, known)});
                         });
}
