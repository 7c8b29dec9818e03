#pragma once

#include "engine/Sprite.h"
#include "rules/Ids.h"

// A tank on its place of the formation, with its name below. It looks at the enemy, on the right.
class EmbattleTankImg : public ImageView {
 public:
  explicit EmbattleTankImg(TankId tank);
};
