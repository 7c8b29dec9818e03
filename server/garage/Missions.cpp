#include "rules/garage/Missions.h"

#include <algorithm>

#include "rules/Unlocks.h"
#include "server/Request.h"

namespace {

void offerMissions(Request& request) {
  const Player& player = request.player();
  const auto& state = player.get<MissionState>();
  if (!state.offered.empty() || state.running ||
      !isOpen(request.tables(), "reward", player.get<Commander>().level)) {
    return;
  }
  std::vector<const Mission*> left;
  for (const Mission& mission : request.tables().of<Mission>()) left.push_back(&mission);
  auto& offered = request.player().edit<MissionState>().offered;
  while (offered.size() < missionsOffered) {
    const Mission* drawn =
        request.random().pick(left, [](const Mission* mission) { return mission->weight; });
    offered.push_back(drawn->id);
    std::erase(left, drawn);
  }
}

Outcome accept(Request& request) {
  auto& state = request.player().edit<MissionState>();
  if (state.running) return missionRuns;
  const int id = request.arg<int>("mission");
  if (std::find(state.offered.begin(), state.offered.end(), id) == state.offered.end())
    return missionNotOffered;
  const auto& bonuses = request.tables().of<IntelligenceBonus>();
  state = {.running = id,
           .end = {request.now() + request.tables().of<Mission>().at(id).length, request.now()},
           .intelligence = request.random().pick(bonuses, &IntelligenceBonus::weight).id};
  return done;
}

Outcome buyIntelligence(Request& request) {
  auto& state = request.player().edit<MissionState>();
  if (!state.running || state.hasBought) return noIntelligence;
  const auto& price = request.tables().of<IntelligencePrice>().at(state.intelligence).price;
  if (const Outcome no = request.pay({price})) return no;
  state.hasBought = true;
  return done;
}

Outcome claim(Request& request) {
  auto& state = request.player().edit<MissionState>();
  if (!state.running || request.now() < state.end) return noMissionDone;
  const auto& mission = request.tables().of<Mission>().at(state.running);
  const auto* bonus =
      state.hasBought ? &request.tables().of<IntelligenceBonus>().at(state.intelligence) : nullptr;
  const int64_t exploits = exploitsOf(mission, bonus);
  request.player().edit<Exploits>().held += exploits;
  state = {};
  request.grant({{mission.diamonds, AwardType::Diamond, 0}});
  request.answer("exploits", exploits);
  request.announce(Act::FinishedMission, 1, mission.id);
  offerMissions(request);
  return done;
}

const Upkeep offers{offerMissions};
const Feature missions{{"offer_reward.accept", accept},
                       {"offer_reward.buy_intelligence", buyIntelligence},
                       {"offer_reward.claim", claim}};

}  // namespace
