#pragma once

#include <vector>

#include "rules/garage/Armament.h"
#include "rules/garage/Technology.h"

// The four templates of the technology screen: two of technologies, then the two armaments.
constexpr int technologyGroups = 2;
constexpr int templates = technologyGroups + armamentKinds;

constexpr ArmamentKind armamentOfTemplate(int number) {
  return ArmamentKind{number - technologyGroups};
}

std::vector<const Technology*> technologiesOf(int group);
// The commander's level from which it is open.
int openLevelOfTemplate(int number);

// Whether the last arming offers a gain without a loss.
bool isForTheBetter(const ArmamentState& armament);

// Whether the technology can be activated or researched now.
bool canImprove(const Technology& technology);
