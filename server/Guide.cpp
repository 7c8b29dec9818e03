#include "rules/Guide.h"

#include "server/Request.h"

namespace {

Outcome finishStep(Request& request) {
  auto& guide = request.player().edit<Guide>();
  if (guide.step == Guide::finished || guide.step != request.arg<int>("step"))
    return notThisGuideStep;
  const GuideStep& step = request.tables().of<GuideStep>().at(guide.step);
  guide.step = step.next;
  request.grant(step.award);
  return done;
}

const Feature guide{{"guide.finish_step", finishStep}};

}  // namespace
