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
  void fought() { chosenBy_ = {}; }     // the server has the current choice

 private:
  TankPlaces places_{};
  PlayerId chosenBy_{};  // none: as in the last fight
};
