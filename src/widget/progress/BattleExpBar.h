#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/Text.h"
#include "view/BaseItem.h"
#include "view/style/Type.h"

// A level, the experience gathered towards the next one, and what has just been gained.
class BattleExpBar : public BaseItem {
 public:
  BattleExpBar(int level, int64_t exp, int64_t needed, int64_t gained)
      : BaseItem("widget/BattleExpBar") {
    constexpr float kEnd = 480, kGap = 14;
    find<Text>("level").setText("Lv." + std::to_string(level));
    auto& count = find<Text>("exp");
    count.setText(std::to_string(exp) + "/" + std::to_string(needed));
    auto& gain = make<Text>("+" + std::to_string(gained));
    gain.setName("gain");
    gain.setStyle(type::text(ink::kGreen));
    gain.setAnchor({1, 0.5f});
    gain.setPosition({kEnd, count.position().y});
    // Millions need more room than is designed for them.
    const float middle = kEnd - gain.size().width - kGap - count.size().width / 2;
    count.setPosition({std::min(count.position().x, middle), count.position().y});
  }
};
