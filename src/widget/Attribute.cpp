#include "widget/Attribute.h"

Attribute::Attribute(AttributeType type, bool ofAllTanks) : BaseItem("widget/Attribute") {
  auto& name = layout().find<Sprite>("attributeName");
  name.setPicture("Resources/toast/XL_" + std::to_string(int(type)) + ".png");
  Node& prefix = layout().find("attributeName2");
  prefix.setVisible(ofAllTanks);
  prefix.setPosition({-name.size().width - 4, 0});  // clear of any name
}
