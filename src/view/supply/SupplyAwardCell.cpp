#include "view/supply/SupplyAwardCell.h"

#include "rules/daily/Supply.h"
#include "utils/NumberText.h"

SupplyAwardCell::SupplyAwardCell(const SupplyGain& gain) : BaseItem("view/supply/SupplyAwardCell") {
  find<Text>("expNum").setText("+" + shortNumber(gain.exp));
  find<Text>("silverNum").setText("+" + shortNumber(gain.silver));
  find<Text>("earningsTxt")
      .setText(gain.percent == 100 ? "" : "收益" + std::to_string(gain.percent) + "%");
  for (const char* text : {"expNum", "silverNum", "earningsTxt"}) {
    auto& number = find<Text>(text);
    TextStyle style = number.style();
    style.outline = TextOutline{{0, 0, 0}, 1};
    number.setStyle(style);
  }
  find<Text>("earningsTxt").setTextColor({255, 140, 90});
  find("special").setVisible(gain.percent == rarePercent);
  // Beside the amounts, which stay readable.
  find<Sprite>("sealSprite").setPicture("Resources/supply/seal.png");
  find("sealSprite").setScale(0.5f);
  find("sealSprite").setPosition({478, 22});
}
