#pragma once

#include "view/soulRoad/TrialsView.h"

// The lone hero: one tank against one ace after the other.
class SingleHeroView : public TrialsView {
 public:
  SingleHeroView();

 private:
  int64_t ownPower() const override;
  void challenge(int stage) override;
  void showHero();

  TankId hero_;
};
