#pragma once

#include "view/soulRoad/TrialsView.h"

class SoulRoadView : public TrialsView {
 public:
  SoulRoadView();

 private:
  int64_t ownPower() const override;
  void challenge(int stage) override;
};
