#include "rules/shop/Recruitment.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

bool draw(Life& life, RecruitCard card, Draw draw) {
  if (whyNotDraw(life.player(), card, draw, life.now())) return false;
  return life.request("recruit.draw", {{"card", card}, {"draw", draw}});
}

void recruit(Life& life) {
  draw(life, RecruitCard::Field, Draw::Free);
  draw(life, RecruitCard::FiringLine, Draw::Free);
  while (ordersOf(life.player()) > 0 && draw(life, RecruitCard::Field, Draw::Single)) {
  }
  // Whoever has diamonds left, after the things that they buy every day.
  while (draw(life, RecruitCard::FiringLine, Draw::Ten)) {
  }
}

const Habit recruitment{"recruitment", When::Gather, recruit};

}  // namespace
