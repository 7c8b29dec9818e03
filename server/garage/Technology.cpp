#include "rules/garage/Technology.h"

#include "server/Request.h"

namespace {

const Technology& technologyIn(const Request& request) {
  const auto id = request.arg<TechnologyId>("technology");
  if (const Technology* row = request.tables().of<Technology>().find(id)) return *row;
  throw Refused{notUnderstood};
}

Outcome activate(Request& request) {
  const Technology& technology = technologyIn(request);
  if (const Outcome no = whyNotActivate(request.player(), technology)) return no;
  request.player().edit<Laboratory>().technologies[technology.id].level = 1;
  return done;
}

Outcome research(Request& request) {
  const Technology& technology = technologyIn(request);
  const Player& player = request.player();
  if (const Outcome no = whyNotResearch(player, technology, request.now())) return no;

  ResearchState& state = request.player().edit<Laboratory>().technologies.at(technology.id);
  if (const Outcome no = request.pay(AwardType::TechBook, researchBooks(state.level))) return no;
  if (++state.steps >= researchSteps(state.level)) state = {.level = state.level + 1};
  request.announce(Act::ResearchedTechnology);
  return done;
}

const Feature technologies{{"technology.activate", activate}, {"technology.research", research}};

}  // namespace
