#include "view/operatingActivities/gunnerTrain/GunnerTrainDialog.h"

#include <cmath>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Unlocks.h"
#include "rules/event/GunnerTraining.h"
#include "utils/AwardUtils.h"
#include "view/Entrance.h"
#include "view/common/AwardItem.h"
#include "view/common/RedDot.h"
#include "view/common/followTime.h"
#include "view/style/Type.h"
#include "widget/ViewStack.h"

namespace {

bool isOldEnough() {
  return isOpen(tables(), "gunner_train", user().commander().level);
}

auto currentRun() {
  return gunnerTraining.run(tables(), user().player(), user().now());
}

const GunnerShots& shots() {
  static const GunnerShots none{};
  const auto run = currentRun();
  return run ? stateOf<GunnerShots>(user().player(), *run) : none;
}

bool hasFreeShot() {
  const Time now = user().now();
  return priceOfShot(shots(), now) == 0 && !whyNotFire(tables(), user().player(), now);
}

std::string opening() {
  const auto days = gunnerTraining.daysToNextRun(tables(), user().player(), user().now());
  return !days ? "暂未开放" : *days == 1 ? "明日开放" : std::to_string(*days) + "天后开放";
}

const Entrance entrance{ModuleType::GunnerTraining,
                        [] {
                          if (!isOldEnough()) return showRefusal(tooYoungForTheRange);
                          openView<GunnerTrainDialog>();
                        },
                        [] { return currentRun() ? "进行中" : opening(); }};
const RedDotRule waits{"gunner_train", hasFreeShot};

constexpr float kItem = 0.72f;
constexpr float kFlight = 0.45f;  // seconds

std::string pointOf(int location) {
  return "item" + std::to_string(location);
}

}  // namespace

GunnerTrainDialog::GunnerTrainDialog()
    : BaseDialog("view/operatingActivities/gunnerTrain/GunnerTrainDialog") {
  useFrame(1, "Resources/common/title/paoshouxunlian.png");
  for (const GunnerPrize* prize : gunnerPrizes(tables(), user().commander().level)) {
    Node& point = find(pointOf(prize->location));
    auto& parachute = point.make<Sprite>("Resources/operatingActivities/gunnerTrain/parachute.png");
    parachute.setPosition({0, 58});
    auto& item = point.make<AwardItem>(prize->award.front());
    item.setScale(kItem);
    item.keepCountLarge(kItem);
  }
  // On both sides of the button's price.
  const std::pair<Text*, float> lines[] = {{&rule_, -423}, {&shots_, 93}};
  for (const auto& [line, x] : lines) {
    constexpr Size kStrip{330, 36};
    auto& strip = find("container").make<Panel>();
    strip.setFill(Color{0, 0, 0, 190});
    strip.setPosition({x, -271});
    strip.setSize(kStrip);
    line->setStyle(type::small());
    line->setMaxWidth(kStrip.width - 10);
    line->setPosition({x + kStrip.width / 2, -271 + kStrip.height / 2});
    line->setZ(1);
  }
  rule_.setText("先瞄准，再开火，随机命中一件奖品");
  find<Button>("aimingBtn").onClick([this] { aim(); });
  find<Button>("fireBtn").onClick([this] { fire(); });
  show();
  following_ = followTime([this] { show(); });
}

void GunnerTrainDialog::show() {
  const Time now = user().now();
  const int left = mostShots - shots().fired.today(now);
  const bool isOver = !currentRun() || left <= 0;
  find("isEnd").setVisible(isOver);
  find("btnContainer").setVisible(!isOver);
  find("aimingBtn").setVisible(!isAiming_);
  find("fireBtn").setVisible(isAiming_);
  for (const char* button : {"aimingBtn", "fireBtn"}) setRedDot(find(button), hasFreeShot());
  const int64_t price = priceOfShot(shots(), now);
  const std::string supply = !currentRun() ? "靶场" + opening()
                             : left <= 0   ? "今日炮弹已打完"
                             : price > 0 ? "今日剩余" + std::to_string(left) + "发，这一发" +
                                               std::to_string(price) + "钻石"
                                         : "今日首发免费";
  shots_.setText(supply);
  for (const char* part : {"ZJM_2_18", "Text_8_0", "Text_8"}) find(part).setVisible(price > 0);
  find<Sprite>("ZJM_2_18").setPicture(coinPicture(AwardType::Diamond));
  find<Text>("Text_8").setText("x" + std::to_string(price));
}

// The sight rests on what it has hit until the award has been seen.
void GunnerTrainDialog::resumed() {
  if (!isAiming_) find("cannon").setPosition({});
}

// The sight wanders until the shot is fired.
void GunnerTrainDialog::aim() {
  isAiming_ = true;
  show();
  aiming_ = ticker().everyFrame([this, time = 0.f](float seconds) mutable {
    time += seconds;
    find("cannon").setPosition(
        {-35 + 285 * std::sin(time * 2.1f), 12 + 130 * std::sin(time * 3.3f)});
  });
}

void GunnerTrainDialog::fire() {
  if (request_ || flying_) return;
  request_ = requests().send("gunner_train.fire", {}, [this](const Reply& reply) {
    hit(reply.get<int>("location"), reply.awards());
  });
}

void GunnerTrainDialog::hit(int location, const AwardList& award) {
  const Vec2 from = find("cannon").position(), to = find(pointOf(location)).position();
  aiming_.end();
  flying_ = ticker().animate(
      kFlight,
      [this, from, to](float t) { find("cannon").setPosition(from + (to - from) * easeOut(t)); },
      [this, showPrize = showAwardsAfter(kFlight + 0.1f, award)] {
        flying_.end();
        isAiming_ = false;
        show();
        showPrize();
      });
}
