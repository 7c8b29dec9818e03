#include "widget/Debugger.h"

#include "engine/Log.h"
#include "widget/ViewStack.h"

Debugger::Debugger() : BaseDialog("widget/Debugger") {
  useCloseControl();
  closeOutside();
}

void Debugger::show(std::string messages) {
  auto& text = layout().find<Text>("contentTxt");
  const Size box{780, 500};  // the designed one reaches below the border
  text.setBox(Size{box.width, 0});
  text.setText(messages);
  while (text.size().height > box.height) {
    const size_t line = messages.find('\n');
    if (line == messages.npos) break;
    messages.erase(0, line + 1);
    text.setText(messages);
  }
}

void showWarnings() {
  static int shown = 0;
  if (warnings() == shown || !views().top()) return;
  shown = warnings();
  auto* open = dynamic_cast<Debugger*>(views().top());
  (open ? *open : openView<Debugger>()).show(recentWarnings());
}
