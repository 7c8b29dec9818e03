#include "view/advance/TankInfoList.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/TankModel.h"
#include "rules/garage/TankStrength.h"
#include "view/common/TankInfoList.h"
#include "view/style/Type.h"

namespace {
constexpr float kGainsEnd = 236;  // leaves room for the arrow
}

void AdvanceInfoList::show(TankId tank, const OwnedTank& now, const OwnedTank& next) {
  const Attributes before = attributesOf(tables(), user().player(), tank, now);
  const Attributes gain = attributesOf(tables(), user().player(), tank, next) - before;
  showTankLines(*this, tables().of<TankModel>().at(tank), now.level, before);
  int row = 0;
  for (const char* name :
       {"attack", "defense", "blood", "wear", "antiWear", "hit", "dodge", "crit"}) {
    const auto type = static_cast<AttributeType>(++row);
    showGain(row, name, type, gain[type]);
  }
}

void AdvanceInfoList::showGain(int row, const char* name, AttributeType type, int64_t gain) {
  const auto& value = find<Text>(name);
  auto& text = find<Text>(std::string(name) + "Add");
  Node& arrow = find("fight" + std::to_string(row));
  text.setVisible(gain != 0);
  arrow.setVisible(gain != 0);
  type::onPicture(text);
  text.setText("+" + amountText(type, gain));
  // Large numbers push on what stands behind them.
  const float left =
      std::max(text.rules()->position.x, value.position().x + value.size().width + 8);
  text.setMaxWidth(kGainsEnd - left);
  text.setPosition({left, text.position().y});
  const float end = left + text.size().width + 14;
  arrow.setPosition({std::max(arrow.rules()->position.x, end), arrow.position().y});
}
