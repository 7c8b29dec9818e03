#pragma once

#include "rules/Holdings.h"

// The tanks chosen for the next fight of the expedition. Each place keeps its tank while the player
// looks elsewhere, unless that tank has fallen or gone.
class FightJapanGarageModel {
 public:
  static FightJapanGarageModel& get();

  TankPlaces team() const;
  void put(size_t place, TankId tank);  // none takes it out
  void fought() { changed_ = false; }   // the server knows it now

 private:
  TankPlaces places_{};
  bool changed_ = false;
};
