#include "view/style/ViewStyle1.h"

#include <algorithm>

#include "engine/Display.h"

ViewStyle1::ViewStyle1(std::string_view title, std::function<void()> leave,
                       std::function<void()> home)
    : BaseItem("view/style/ViewStyle1") {
  layout().find<Sprite>("title").setPicture(title);
  auto& exit = layout().find<Button>("exitBtn");
  auto& homeBtn = layout().find<ImageView>("homeBtn");
  exit.onClick(std::move(leave));
  homeBtn.onClick(std::move(home));
  // On a narrow screen the wings end under the buttons.
  exit.setZ(1);
  homeBtn.setZ(1);
}

void ViewStyle1::fit() {
  Display& display = Display::get();
  const Rect screen = display.screen();
  setPosition({display.stage().size().width / 2, screen.y + screen.height});
  // The buttons are designed for the widest screens; on others they stand in its corners.
  const float half = screen.width / 2;
  layout().find("exitBtn").setPosition({std::min(720.5f, half), 0});
  layout().find("homeBtn").setPosition({std::max(-740.f, -half), -0.5f});
}
