#include "view/common/VipNode.h"
#include "view/style/Type.h"

VipNode::VipNode(int level) : BaseItem("view/common/VipNode") {
  showVipLevel(layout().find<Sprite>("vip_icon"), level);
}

void showVipLevel(Sprite& badge, int level) {
  auto* text = dynamic_cast<Text*>(badge.lookFor("level"));
  if (!text) {
    text = &badge.make<Text>();
    text->setName("level");
    text->setStyle(type::onPicture(type::heading(ink::kGold)));
    text->setPosition({badge.size().width * 0.8f, badge.size().height / 2});
  }
  text->setText(std::to_string(level));
}
