#include "view/common/VipNode.h"

VipNode::VipNode(int level) : BaseItem("view/common/VipNode") {
  showVipLevel(layout().find<Sprite>("vip_icon"), level);
}

void showVipLevel(Sprite& badge, int level) {
  auto* text = dynamic_cast<Text*>(badge.lookFor("level"));
  if (!text) {
    text = &badge.make<Text>();
    text->setName("level");
    text->setStyle({.size = 26, .color = {255, 232, 150}, .outline = TextOutline{{60, 20, 0}, 1}});
    text->setPosition({badge.size().width * 0.8f, badge.size().height / 2});
  }
  text->setText(std::to_string(level));
}
