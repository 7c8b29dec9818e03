#pragma once

#include "rules/Holdings.h"

// The tanks chosen for the next fight of the expedition. Each place keeps its tank while the player
// looks elsewhere, unless that tank has fallen or gone.
class FightJapanGarageModel {
 public:
  static FightJapanGarageModel& get();

  TankPlaces team() const;
  bool hasLosses() const;               // of the last fight, not replaced yet
  void put(size_t place, TankId tank);  // TankId{} clears the place
  void fill();                          // the empty ones, with the strongest tanks
  void forget() { chosenBy_ = {}; }     // what the server has holds: after a fight, or in a new run

 private:
  TankPlaces places_{};
  PlayerId chosenBy_{};  // none: as the server has it
};
