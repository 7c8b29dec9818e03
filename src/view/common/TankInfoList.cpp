#include "view/common/TankInfoList.h"

#include <algorithm>

#include "utils/ColorMapUtil.h"

void TankInfoList::show(const TankModel& tank, int level, const Attributes& attributes) {
  showTankLines(layout(), tank, level, attributes);
}

void showTankLines(Node& parent, const TankModel& tank, int level, const Attributes& attributes) {
  const auto write = [&](const char* name, const std::string& text) {
    if (auto* node = dynamic_cast<Text*>(parent.lookFor(name))) node->setText(text);
  };
  const auto amount = [&](const char* name, AttributeType type) {
    write(name, amountText(type, attributes[type]));
  };
  write("tankName", tank.name);
  if (auto* name = dynamic_cast<Text*>(parent.lookFor("tankName"))) {
    name->setTextColor(colorOf(tank.quality));
  }
  write("tankLevel", "LV." + std::to_string(level));
  write("tankType", nameOf(tank.type));
  amount("attack", AttributeType::Attack);
  amount("defense", AttributeType::Defence);
  amount("blood", AttributeType::Hp);
  amount("wear", AttributeType::Penetration);
  amount("antiWear", AttributeType::PenetrationResistance);
  amount("hit", AttributeType::Hit);
  amount("dodge", AttributeType::Dodge);
  amount("crit", AttributeType::Critical);
  amount("crit_reduction", AttributeType::Resistance);

  Node* row = parent.lookFor("starNode");
  if (!row) return;
  // Their names don't follow their places.
  std::vector<Node*> stars;
  for (const auto& star : row->children()) stars.push_back(star.get());
  std::sort(stars.begin(), stars.end(),
            [](Node* a, Node* b) { return a->position().x < b->position().x; });
  const int shown = tank.star + int(attributes[AttributeType::StarUp]);
  for (size_t i = 0; i < stars.size(); ++i) stars[i]->setVisible(int(i) < shown);
}
