#include "view/module/Error.h"

#include "view/style/Type.h"

Error::Error(const std::string& reason, std::function<void()> giveUp, std::function<void()> retry)
    : BaseDialog("view/module/Error",
                 [=, this](std::string_view, Button&, std::string_view handler) {
                   const auto then = handler == "onClose" ? giveUp : retry;
                   return [this, then] {
                     close();
                     then();
                   };
                 }) {
  auto& text = layout().find<Text>("Text_1");
  text.setText(reason);
  text.setMaxWidth(430);
}

void Error::setTitle(const std::string& title) {
  Node& drawn = layout().find("s4_3");
  drawn.setVisible(false);
  auto& text = drawn.parent()->make<Text>(title);
  text.setStyle(type::heading(ink::kGold));
  text.setPosition(drawn.position());
}
