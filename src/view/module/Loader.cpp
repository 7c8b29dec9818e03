#include "view/module/Loader.h"

Loader::Loader() : BaseView("view/module/Loader") {
  addBackground("Resources/login/cover_plan.jpg");
  layout().find("onRetry").setVisible(false);  // the error dialog offers it
}

void Loader::show(int total, int pack) {
  const auto fill = [this](const char* bar, const char* cursor, int percent) {
    auto& filled = layout().find<LoadingBar>(bar);
    filled.setPercent(float(percent));
    auto& front = layout().find(cursor);
    front.setPosition(
        {filled.position().x + filled.size().width * float(percent) / 100, front.position().y});
  };
  fill("LoadingBar_1", "Cursor_1", total);
  fill("LoadingBar_2", "Cursor_2", pack);
  layout().find<Text>("Text_progress").setText(std::to_string(total) + "%");
  layout().find("Loading_1").setVisible(total == 0);  // still connecting
}
