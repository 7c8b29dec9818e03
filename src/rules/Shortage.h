#pragma once

#include "rules/Commander.h"

// Short of things that come in kinds, such as items: the refusal also names which one is missing,
// by its id times ten thousand. An id that can't be one, as a client may send it, is left out.
constexpr int shortageStep = 10'000;
constexpr Refusal shortOf(AwardType type, int id) {
  const bool isNamed = !isResource(type) && id > 0 && id < 100'000;
  return Refusal{static_cast<int>(shortOf(type)) + (isNamed ? id * shortageStep : 0)};
}
constexpr int missingThing(Refusal shortage) {
  return static_cast<int>(shortage) / shortageStep;
}
constexpr Refusal withoutThing(Refusal shortage) {
  return Refusal{static_cast<int>(shortage) % shortageStep};
}
