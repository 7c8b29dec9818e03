#include "view/supply/SupplyAwardCell.h"

#include "rules/daily/Supply.h"

SupplyAwardCell::SupplyAwardCell(const SupplyGain& gain) : BaseItem("view/supply/SupplyAwardCell") {
  find<Text>("expNum").setText("+" + std::to_string(gain.exp));
  find<Text>("silverNum").setText("+" + std::to_string(gain.silver));
  find<Text>("earningsTxt")
      .setText(gain.percent == 100 ? "" : "收益" + std::to_string(gain.percent) + "%");
  for (const char* text : {"expNum", "silverNum", "earningsTxt"}) {
    auto& number = find<Text>(text);
    TextStyle style = number.style();
    style.outline = TextOutline{{0, 0, 0}, 1};
    number.setStyle(style);
  }
  find("special").setVisible(gain.percent == rarePercent);
}
