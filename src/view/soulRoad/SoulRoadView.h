#pragma once

#include "view/soulRoad/TrialsView.h"

class SoulRoadView : public TrialsView {
 public:
  SoulRoadView();

 private:
  TankPlaces team() const override;
  void challenge(int stage) override;
};
