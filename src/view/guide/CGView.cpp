#include "view/guide/CGView.h"

#include "controller/LoginController.h"
#include "engine/Ticker.h"

namespace {

struct Page {
  const char *picture, *story;
};
constexpr Page kPages[] = {
    {"Resources/login/cover_plan.jpg", "1943年，钢铁洪流碾过城镇与荒原，旧日的防线接连崩溃。"},
    {"Resources/guide/xsyd_0013.jpg",
     "残存的装甲部队正在后方集结。坦克在，车组在，只缺一位能带他们打回去的人。"},
    {"Resources/guide/xsyd_0012.jpg", "今天，委任状送到了你的手中。指挥官，战场在等你！"},
};

}  // namespace

CGView::CGView() : BaseView("view/guide/CGView") {
  layout().find<Widget>("background").onClick([this] { next(); });
  layout().find<Widget>("skipBtn").onClick([] { createRole(); });
  next();
}

void CGView::next() {
  if (page_ == std::size(kPages)) return createRole();
  const Page& page = kPages[page_++];
  layout().find<ImageView>("background").setPicture(page.picture);
  auto& story = layout().find<Text>("story");
  story.setText(page.story);
  turning_ = ticker().animate(0.6f, [this, &story](float t) {
    story.setOpacity(uint8_t(255 * t));
    layout()
        .find("background")
        .setColor(Color{uint8_t(255 * t), uint8_t(255 * t), uint8_t(255 * t)});
  });
}
