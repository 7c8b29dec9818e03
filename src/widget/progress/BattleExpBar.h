#pragma once

#include <cstdint>

#include "engine/Text.h"
#include "view/BaseItem.h"

// A level, and the experience gathered towards the next one.
class BattleExpBar : public BaseItem {
 public:
  BattleExpBar(int level, int64_t exp, int64_t needed) : BaseItem("widget/BattleExpBar") {
    find<Text>("level").setText("Lv." + std::to_string(level));
    find<Text>("exp").setText(std::to_string(exp) + "/" + std::to_string(needed));
  }
};
