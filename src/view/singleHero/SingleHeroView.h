#pragma once

#include "view/soulRoad/TrialsView.h"

// The lone hero: one tank against one ace after the other.
class SingleHeroView : public TrialsView {
 public:
  SingleHeroView();

 private:
  TankPlaces team() const override;
  void challenge(int stage) override;
  void show() override;

  TankId hero_;
};
