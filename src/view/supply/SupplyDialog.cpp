#include "view/supply/SupplyDialog.h"

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/TankModel.h"
#include "rules/daily/Supply.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/Entrance.h"
#include "view/common/Rim.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr size_t kGainsShown = 3;

int freeLeft() {
  return std::max(0, freeSupplies - suppliesTaken(user().player(), user().now()));
}

const Entrance entrance{
    ModuleType::Supply, [] { openView<SupplyDialog>(); },
    [] { return std::to_string(freeLeft()) + "/" + std::to_string(freeSupplies); }};
const RedDotRule waits{"mv_supply", [] { return freeLeft() > 0; }};

Text& addLine(Node& parent, Vec2 position, Color color) {
  auto& line = parent.make<Text>();
  line.setStyle(type::text(color));
  line.setAnchor({0, 0.5f});
  line.setPosition(position);
  return line;
}

}  // namespace

SupplyDialog::SupplyDialog()
    : BaseDialog("view/supply/SupplyDialog"),
      left_(addLine(find("awardInfo"), {0, 26}, ink::kGreen)),
      next_(addLine(find("awardInfo"), {0, -8}, {255, 226, 140})) {
  addRim(find("bg"));
  auto& slip = find("bottomInfo").make<Sprite>("Resources/supply/slip.png");  // for the gains
  slip.setPosition({294, 77});
  slip.setZ(-1);
  useFrame(1, "Resources/supply/title.png");
  closeOutside();
  show();
  changed_ = user().onChange([this] { show(); });
}

void SupplyDialog::show() {
  // Another driver each day.
  const auto& stories = tables().of<SupplyStory>().rows();
  const SupplyStory& story = stories[size_t(dayOf(user().now(), supplyHour)) % stories.size()];
  find<Text>("tankName").setText(tables().of<TankModel>().at(story.tank).name);
  find<Sprite>("tankIcon").setPicture(tankIcon(story.tank));
  find<Text>("describe").setText(story.story);
  const int level = user().commander().level, free = freeLeft();
  const bool isOver = suppliesTaken(user().player(), user().now()) >= mostSupplies;
  const std::string back = std::to_string(supplyHour) + "点恢复";
  left_.setText(
      free > 0 ? "今日免费补给：" + std::to_string(free) + "/" + std::to_string(freeSupplies)
      : isOver ? "今日补给已全部领完，" + back
               : "免费补给" + back + "，继续补给每次" + std::to_string(forcedSupplyPrice) + "钻石");
  find<Button>("supplyBtn").setEnabled(!isOver, wordsOf(noSuppliesLeft));
  showPriceOverButton(isOver ? 0 : supplyPrice(user().player(), user().now()));
  next_.setText("每次补给：经验+" + shortNumber(expOfSupply(level)) + "  银币+" +
                shortNumber(silverOfSupply(level)));
  find("redDot").setVisible(free > 0);
}

void SupplyDialog::showPriceOverButton(int64_t price) {
  const Size button = find("supplyBtn").size();
  price_.removeChildren();
  if (price > 0) showPrice(price_, {{price, AwardType::Diamond}});
  price_.setPosition({button.width / 2, button.height + 18});
}

void SupplyDialog::take() {
  if (request_) return;
  if (freeLeft() == 0 && Repeater::isRepeating()) {
    taking_.stop();  // each one that costs diamonds takes a tap of its own
    return toast("今日免费补给已用完");
  }
  request_ = requests().send("supply.take", {}, [this](const Reply& reply) {
    gains_.push_front({.exp = reply.get<int64_t>("exp"),
                       .silver = reply.get<int64_t>("silver"),
                       .percent = reply.get<int>("percent")});
    if (gains_.size() > kGainsShown) gains_.pop_back();
    showGains();
  });
}

void SupplyDialog::showGains() {
  Node& list = find("tipsList");
  list.removeChildren();
  float y = SupplyAwardCell::height * float(kGainsShown - 1);
  uint8_t opacity = 255;
  for (const SupplyGain& gain : gains_) {
    auto& cell = list.make<SupplyAwardCell>(gain);
    cell.setPosition({0, y});
    cell.setOpacity(opacity);
    y -= SupplyAwardCell::height;
    opacity = uint8_t(opacity * 0.75f);
  }
}
