#include "view/common/ShareView.h"

#include "view/common/Rim.h"

ShareView::ShareView(std::string_view invitation, std::function<void()> go)
    : BaseDialog("view/common/ShareView") {
  addRim(layout().find("ff_1"));
  auto& text = layout().find("ff_1").make<Text>();
  text.setName("invitation");
  text.setStyle({.size = 34, .color = {255, 236, 170}, .outline = TextOutline{{40, 24, 0}, 2}});
  text.setBox(Size{560, 0});
  text.setText(invitation);
  text.setAnchor({0, 1});
  text.setPosition({50, 330});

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
