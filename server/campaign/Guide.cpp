#include "rules/campaign/Guide.h"

#include "rules/Commander.h"
#include "server/Request.h"
#include "server/upgrade/EarlierVersions.h"

namespace {

Outcome finishStep(Request& request) {
  auto& guide = request.player().edit<Guide>();
  if (guide.step == Guide::finished || guide.step != request.arg<int>("step"))
    return notThisGuideStep;
  const GuideStep& step = request.tables().of<GuideStep>().at(guide.step);
  guide.step = step.next;
  guide.greeted = dayOf(request.now());
  request.grant(step.award);
  if (step.id == Guide::firstTanks) passKnownGuide(request);
  return done;
}

Outcome toldOfLevel(Request& request) {
  request.player().edit<Guide>().toldLevel = request.player().get<Commander>().level;
  return done;
}

Outcome greet(Request& request) {
  request.player().edit<Guide>().greeted = dayOf(request.now());
  return done;
}

Outcome introduce(Request& request) {
  const auto id = request.arg<int>("row");
  if (!request.tables().of<Introduction>().find(id)) return notUnderstood;
  request.player().edit<Guide>().introduced.insert(id);
  return done;
}

const Feature guide{{"guide.finish_step", finishStep},
                    {"guide.told_level", toldOfLevel},
                    {"guide.greet", greet},
                    {"guide.introduce", introduce}};

}  // namespace
