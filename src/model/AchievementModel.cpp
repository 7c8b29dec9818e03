#include "model/AchievementModel.h"

#include <algorithm>
#include <iterator>
#include <ranges>
#include <utility>

#include "engine/Display.h"
#include "engine/Text.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Tally.h"
#include "rules/TankModel.h"
#include "rules/Unlocks.h"
#include "view/BaseItem.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kStay = 1.4f;  // seconds: it may lie over a list
constexpr size_t kNamed = 3;   // of many new tanks, so that the line fits on any screen

class PicAddTips : public BaseItem {
 public:
  explicit PicAddTips(const std::string& tank) : BaseItem("view/achievement/PicAddTips") {
    auto& name = find<Text>("Name");
    name.setText(tank);
    // The bar of a toast, or it couldn't be read over a town or a list.
    auto& bar = make<Sprite>("Resources/common/img/tip_detail.png");
    const float begin = -145, end = name.position().x + name.size().width, fading = 260;
    bar.setPosition({(begin + end) / 2, 0});
    bar.setScale({(end - begin + fading) / bar.size().width, 0.8f});
    bar.setZ(-1);
    middle_ = (begin + end) / 2;
    place();
    // Not a one-time call, which a script would wait for.
    staying_ = ticker().every(kStay, [this] { remove(); });
  }

 private:
  // Above a screen's row of buttons, below a dialog.
  void place() {
    const Size stage = Display::get().stage().size();
    const BaseView* top = views().top();
    setPosition(
        {stage.width / 2 - middle_, stage.height * (top && top->opaque() ? 0.235f : 0.05f)});
  }

  float middle_ = 0;  // of the words, from the node's place

  Subscription staying_, topChanged_ = views().onTopChange([this] { place(); });
};

void show(const std::string& names) {
  Node& notices = views().notices();
  for (const auto& notice : notices.children()) {
    if (dynamic_cast<PicAddTips*>(notice.get())) notice->setVisible(false);  // an earlier one
  }
  notices.make<PicAddTips>(names);
}

}  // namespace

AchievementModel::AchievementModel()
    : switched_(user().onSwitch([this] {
        known_ = false;
        added_.clear();
      })),
      changed_(user().onChange([this] { follow(); })),
      topChanged_(views().onTopChange([this] { announce(); })) {}

void AchievementModel::follow() {
  const auto& collection = user().get<Collection>();
  if (!collection.begun) return;
  std::ranges::set_difference(collection.tanks, tanks_, std::inserter(added_, added_.end()));
  tanks_ = collection.tanks;
  // At first those that came before, and nothing while the catalogue is closed.
  if (!std::exchange(known_, true) || !isOpen(tables(), "achievement", user().commander().level)) {
    added_.clear();
  }
  announce();
}

void AchievementModel::announce() {
  if (added_.empty()) return;
  waiting_ = ticker().after(0, [this] {
    if (added_.empty() || !views().interruptible()) return;
    const auto& models = tables().of<TankModel>();
    std::string names;
    for (const TankId tank : added_ | std::views::take(kNamed)) {
      names += (names.empty() ? "" : "、") + models.at(tank).name;
    }
    if (added_.size() > kNamed) names += "等" + std::to_string(added_.size()) + "辆";
    added_.clear();
    show(names);
  });
}
