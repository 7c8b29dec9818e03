#include "view/vip/VipPrivilegeView.h"

#include <algorithm>
#include <cmath>

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/common/StandardButton.h"
#include "view/vip/VipPrivilegeCell.h"
#include "view/vip/VipProgress.h"
#include "widget/ViewStack.h"

namespace {

std::string groundOf(int level) {
  for (const int own : {12, 10, 8, 5}) {
    if (level >= own) return "Resources/vip/VIP_" + std::to_string(own) + "_bg.jpg";
  }
  return "Resources/common/bg/VIP_img_0001.jpg";
}

constexpr float kSwipe = 60;

const Entrance vipEntrance{ModuleType::Vip, [] { openView<VipPrivilegeView>(); }};

// The first level with a gift to claim, else the next one to reach.
int pageToOpen() {
  const int next = user().commander().vip + 1;
  for (const auto& rung : vipGifts.rungs(tables(), user().player(), user().now())) {
    if (rung.isReady()) return rung.id;
  }
  return nextVipLevel(tables(), next - 1) ? next : next - 1;
}

}  // namespace

VipPrivilegeView::VipPrivilegeView() : VipPrivilegeView(pageToOpen()) {}

VipPrivilegeView::VipPrivilegeView(int level)
    : BaseView("view/vip/VipPrivilegeView"), shown_(level) {
  useHeader("Resources/vip/title.png");
  find<Button>("rechargeBtn").onClick([this] {
    openOrReturn(*this, "RechargeView", ModuleType::Recharge);
  });
  for (const auto& [arrow, way] : {std::pair{"toLeft", -1}, std::pair{"toRight", 1}}) {
    auto& image = find<ImageView>(arrow);
    image.setTouchable(true);
    image.onClick([this, way = way] { turnTo(shown_ + way); });
  }
  auto& area = find("info_bg").make<Panel>();
  area.setSize(find("info_bg").size());
  area.onTouch([this](const Touch& touch) {
    if (touch.phase != Touch::Phase::Ended) return;
    const float way = touch.position.x - touch.start.x;
    if (std::abs(way) > kSwipe) turnTo(shown_ + (way < 0 ? 1 : -1));
  });
  auto& daily = find("info_bg").make<StandardButton>(StandardButton::Skin::Blue, "每日奖励",
                                                     [] { openModule(ModuleType::VipAward); });
  daily.setName("dailyBtn");
  daily.setPosition({900, 466});
  addRedDot(daily.find("Button_1"), "vip_award");
  changed_ = user().onChange([this] { showAll(); });
  showAll();
}

void VipPrivilegeView::showAll() {
  const int level = user().commander().vip;
  find<Text>("vip_level").setText(level ? "VIP" + std::to_string(level) : "暂无VIP等级");
  showVipProgress(layout(), "");
  turnTo(shown_);
}

void VipPrivilegeView::turnTo(int level) {
  const int last = tables().of<VipLevel>().rows().back().id;
  shown_ = std::clamp(level, 1, last);
  find("toLeft").setVisible(shown_ > 1);
  find("toRight").setVisible(shown_ < last);
  // Several gifts may wait on different pages.
  const auto gifts = vipGifts.rungs(tables(), user().player(), user().now());
  const auto waits = [&](auto isThere) {
    return std::ranges::any_of(
        gifts, [&](const Rung& gift) { return gift.isReady() && isThere(gift.id); });
  };
  setRedDot(find("toLeft"), waits([this](int page) { return page < shown_; }));
  setRedDot(find("toRight"), waits([this](int page) { return page > shown_; }));
  auto& ground = find<Sprite>("info_bg");
  ground.setPicture(groundOf(shown_));
  if (page_) page_->remove();
  page_ = &ground.make<VipPrivilegeCell>(tables().of<VipLevel>().at(shown_), [this] { claim(); });
}

void VipPrivilegeView::claim() {
  if (request_) return;
  request_ = claimAward(vipGifts, shown_);
}
