#include "view/module/Error.h"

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
