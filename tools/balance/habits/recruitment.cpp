/*
 * Recruits with the free draws first, then with orders, then ten at a time. `draw` returns false
 * on any refusal, which ends the loops.
 */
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
  // Ends with the last order, even if whyNotDraw would allow another draw.
  while (ordersOf(life.player()) > 0 && draw(life, RecruitCard::Field, Draw::Single)) {
  }
  // With the diamonds that are left after each day's purchases.
  while (draw(life, RecruitCard::FiringLine, Draw::Ten)) {
  }
}

const Habit recruitment{"recruitment", When::Gather, recruit};

}  // namespace
