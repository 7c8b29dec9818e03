#pragma once

#include <string>

#include "rules/Ids.h"

// Each tank's pictures. On cards and in battle it looks to the left.

inline std::string tankIcon(TankId tank) {
  return "Resources/tank/icon/icon_t" + std::to_string(int(tank)) + ".png";
}
inline std::string tankPicture(TankId tank) {  // large, for the garage
  return "Resources/tank/img/tank_" + std::to_string(int(tank)) + ".png";
}
inline std::string tankBattlePicture(TankId tank) {
  return "Resources/tank/battle/tank_" + std::to_string(int(tank)) + ".png";
}
// Its turret points at what stands further up or down. Tanks without a turret have no such picture.
inline std::string tankAimedPicture(TankId tank, bool up) {
  return "Resources/tank/aim/tank_" + std::to_string(int(tank)) + (up ? "_up.png" : "_down.png");
}
inline std::string tankWreckPicture(TankId tank) {
  return "Resources/tank/wreck/tank_" + std::to_string(int(tank)) + ".png";
}
