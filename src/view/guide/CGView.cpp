/*
 * Tells the opening story page by page and then goes on to the creation of the commander. The
 * constructor shows the first page itself; a tap on the background calls next(), and the skip
 * button leaves at once.
 */
#include "view/guide/CGView.h"

#include "controller/LoginController.h"
#include "engine/Ticker.h"

namespace {

struct Page {
  const char *picture, *story;
};
constexpr Page kPages[] = {
    {"Resources/login/cover_plan.jpg", "1939年夏天，边境上的炮声一天比一天近。"},
    {"Resources/guide/xsyd_0013.jpg",
     "各国的志愿者聚到了一座旧砖厂。坦克有了，车组有了，团徽上的灰雁，人人都说是鸭子。"},
    {"Resources/guide/xsyd_0012.jpg", "只缺一位指挥官。今天，委任状送到了你的桌上。"},
};

}  // namespace

CGView::CGView() : BaseView("view/guide/CGView") {
  hangFromTop({"skipBtn"});
  layout().find<Widget>("background").onClick([this] { next(); });
  layout().find<Widget>("skipBtn").onClick([] { createRole(); });
  next();
}

void CGView::next() {
  // page_ is the page to show next, so it is tested before it is used as an index. With three
  // pages, two taps turn the page and the third leaves.
  if (page_ == std::size(kPages)) return createRole();
  const Page& page = kPages[page_++];
  layout().find<ImageView>("background").setPicture(page.picture);
  auto& story = layout().find<Text>("story");
  story.setText(page.story);
  // The picture brightens from black while the words fade in.
  turning_ = ticker().animate(0.6f, [this, &story](float t) {
    story.setOpacity(uint8_t(255 * t));
    layout()
        .find("background")
        .setColor(Color{uint8_t(255 * t), uint8_t(255 * t), uint8_t(255 * t)});
  });
}
