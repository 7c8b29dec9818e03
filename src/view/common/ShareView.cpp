#include "view/common/ShareView.h"

#include "view/common/Ground.h"
#include "view/common/Rim.h"
#include "view/style/Type.h"

ShareView::ShareView(std::string_view invitation, std::function<void()> go)
    : BaseDialog("view/common/ShareView") {
  addRim(layout().find("ff_1"));
  auto& text = layout().find("ff_1").make<Text>();
  text.setName("invitation");
  text.setStyle(type::onPicture(type::heading(ink::kGold)));
  text.setBox(Size{560, 0});
  text.setText(invitation);
  text.setAnchor({0, 1});
  text.setPosition({50, 330});
  const Size words = text.size();
  addGround(layout().find("ff_1"), {34, 318 - words.height, words.width + 32, words.height + 24});

  // The design's touch area is invisible.
  auto& area = layout().find<ImageView>("close_btn");
  auto& cross = area.make<Sprite>("Resources/common/button/guanbi01.png");
  cross.setPosition({area.size().width / 2, area.size().height / 2});
  cross.setScale(0.75f);
  area.onClick([this] { close(); });
  layout().find<Button>("go_btn").onClick([this, go = forOpener(std::move(go))] {
    close();
    go();
  });
  closeOutside();
}
