#include "model/TechnologyModel.h"

#include <algorithm>

#include "manager/Game.h"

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

bool isForTheBetter(const ArmamentState& armament) {
  const auto [least, most] = std::ranges::minmax(armament.change);
  return least >= 0 && most > 0;
}

bool canImprove(const Technology& technology) {
  return !whyNotActivate(user().player(), technology) ||
         !whyNotResearch(user().player(), technology, user().now());
}
