#include "model/TechnologyModel.h"

#include <algorithm>

#include "manager/Game.h"
#include "model/RedDotModel.h"

namespace {

// Something to activate or to research; or an armament that would be for the better.
template <int number>
bool isWaiting() {
  if (user().commander().level < openLevelOfTemplate(number)) return false;
  if constexpr (number <= technologyGroups) {
    const auto all = technologiesOf(number);
    return std::any_of(all.begin(), all.end(), [](auto* one) { return canImprove(*one); });
  } else {
    const ArmedValues& change = armamentOf(user().player(), armamentOfTemplate(number)).change;
    return std::any_of(change.begin(), change.end(), [](int64_t amount) { return amount > 0; });
  }
}

const RedDotRule rules[] = {
    {"te_temp_1", isWaiting<1>}, {"te_temp_2", isWaiting<2>}, {"te_temp_3", isWaiting<3>},
    {"te_temp_4", isWaiting<4>}, {"mv_tech", isWaiting<1>},   {"mv_tech", isWaiting<2>},
    {"mv_tech", isWaiting<3>},   {"mv_tech", isWaiting<4>},
};

}  // namespace

std::vector<const Technology*> technologiesOf(int group) {
  std::vector<const Technology*> all;
  for (const Technology& technology : tables().of<Technology>()) {
    if (technology.group == group) all.push_back(&technology);
  }
  return all;
}

int openLevelOfTemplate(int number) {
  if (number > technologyGroups) return openLevel(tables(), armamentOfTemplate(number));
  const auto all = technologiesOf(number);
  return (*std::min_element(all.begin(), all.end(),
                            [](auto* a, auto* b) { return a->openLevel < b->openLevel; }))
      ->openLevel;
}

bool canImprove(const Technology& technology) {
  return !whyNotActivate(user().player(), technology) ||
         !whyNotResearch(user().player(), technology, user().now());
}
