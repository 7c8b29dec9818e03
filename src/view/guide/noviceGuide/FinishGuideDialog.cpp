#include "view/guide/noviceGuide/FinishGuideDialog.h"

FinishGuideDialog::FinishGuideDialog() : BaseDialog("view/guide/noviceGuide/FinishGuideDialog") {
  auto& message = find("bg").make<Text>("灰雁团，听你的。", 54);
  message.setStyle({.size = 54, .color = {255, 226, 140}, .outline = TextOutline{{38, 20, 8}, 4}});
  message.setPosition({find("bg").size().width / 2, 150});
  find<Button>("confirmBtn").onClick([this] { close(); });
}
