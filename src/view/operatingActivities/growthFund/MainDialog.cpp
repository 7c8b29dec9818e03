#include "view/operatingActivities/growthFund/MainDialog.h"

#include "command/AwardCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Offer.h"
#include "rules/event/GrowthFund.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/Ground.h"
#include "view/common/Rim.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/growthFund/ItemView.h"
#include "view/style/Type.h"
#include "view/template/LadderRow.h"
#include "view/template/Parts.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

// Two steps, and the level of the third.
constexpr Rect kSteps{0, 0, FundItem::size.width, 2 * FundItem::size.height + 52};

const Entrance entrance{ModuleType::GrowthFund, [] { openView<GrowthFundDialog>(); }};

int64_t diamondsOf(const FundStep& step) {
  return step.award.front().num;
}

int64_t allDiamonds() {
  int64_t all = 0;
  for (const FundStep& step : tables().of<FundStep>()) all += diamondsOf(step);
  return all;
}

}  // namespace

GrowthFundDialog::GrowthFundDialog()
    : BaseDialog("view/operatingActivities/growthFund/MainDialog"),
      steps_(find("List"), kSteps, {.size = FundItem::size}, [this](int row) {
        const Rung& rung = rungs_[size_t(row)];
        return std::make_unique<FundItem>(
            tables().of<FundStep>().at(rung.id), rung,
            [this, id = rung.id] { request_ = claimAward(fundSteps, id); });
      }) {
  addRim(find("Image_1"));
  useCloseControl("Close");
  closeOutside();
  find<ImageView>("Btn_buy").onClick([this] { buy(); });
  addGround(find("List"), {-6, -6, kSteps.width + 12, kSteps.height + 12});
  Panel& ground = addGround(find("Image_1"), {20, 418, 600, 84});
  const auto& steps = tables().of<FundStep>().rows();
  const std::pair<std::string, float> lines[] = {
      {"投入" + std::to_string(fundPrice) + "钻石，升级共返还" + std::to_string(allDiamonds()) +
           "钻石",
       60},
      {"每档返还" + std::to_string(diamondsOf(steps.front())) + "至" +
           std::to_string(diamondsOf(steps.back())) + "钻石，已达到的等级购买后可立即领取",
       24}};
  for (const auto& [text, y] : lines) {
    auto& line = ground.make<Text>(text);
    line.setStyle(y > 40 ? type::heading(ink::kGold) : type::small());
    line.setPosition({300, y});
  }
  show();
  steps_.scrollTo(firstReady(rungs_));
  changed_ = user().onChange([this] { show(); });
}

void GrowthFundDialog::show() {
  const bool bought = user().get<GrowthFund>().bought;
  find("Btn_buy").setVisible(!bought);
  find<Text>("timeTxt").setText(bought ? "已购买"
                                       : "（Vip" + std::to_string(fundVip) + " 可购买）");
  rungs_ = rungsOf(fundSteps);
  steps_.show(int(rungs_.size()));
}

void GrowthFundDialog::buy() {
  if (whyNotBuyFund(user().player(), user().now()) == vipTooLow) {
    return confirm("VIP" + std::to_string(fundVip) + "可购买成长基金，是否前往充值？",
                   [] { openModule(ModuleType::Recharge); });
  }
  confirm("是否花费" + std::to_string(fundPrice) + "钻石购买成长基金？", [this] {
    request_ = requests().send("growth_fund.buy", {}, [](const Reply&) { toast("购买成功"); });
  });
}
