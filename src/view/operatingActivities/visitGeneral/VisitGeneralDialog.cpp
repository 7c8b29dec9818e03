#include "view/operatingActivities/visitGeneral/VisitGeneralDialog.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/style/Type.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::VisitGeneral, [] { openView<VisitGeneralDialog>(); }};

std::string timeText() {
  const auto run = visitGeneral.run(tables(), user().player(), user().now());
  if (!run) return "活动已结束";
  const Time minutes = (run->end - user().now()) / 60;
  return "活动倒计时：" + std::to_string(minutes / 1440) + "天" +
         std::to_string(minutes / 60 % 24) + "小时" + std::to_string(minutes % 60) + "分";
}

}  // namespace

VisitGeneralDialog::VisitGeneralDialog()
    : BaseDialog("view/operatingActivities/visitGeneral/VisitGeneralDialog") {
  for (const General& general : tables().of<General>()) {
    const std::string number = std::to_string(general.id);
    find<Text>("getTxt" + number).setText("x" + std::to_string(general.award.front().num));
    find<Text>("needTxt" + number).setText("x" + std::to_string(general.price));
    find<Button>("visitBtn" + number).onClick([this, &general] { visit(general); });
  }
  visitsLeft_ = &find("container").make<Text>();
  visitsLeft_->setStyle(type::small());
  visitsLeft_->setPosition({11, 252});
  useFrame(1, "Resources/common/title/baifang.png");
  closeOutside();
  show();
  following_ = followTime([this] { show(); });
}

void VisitGeneralDialog::show() {
  find<Text>("timeTxt").setText(timeText());
  const ShopVisit visit{tables(), user().player(), user().now()};
  std::string visitsLeft;
  for (const Offer& offer : generals.offers(visit)) {
    const int64_t left = leftOf(visit, generals, offer).value();
    // It looks closed, yet tells why when it is pressed.
    find<Button>("visitBtn" + std::to_string(offer.id)).setBright(left > 0);
    visitsLeft += (visitsLeft.empty() ? "" : "/") + std::to_string(left);
  }
  visitsLeft_->setText("以钻石拜访将军，换取紧缺物资；三位将军今日还可分别拜访" + visitsLeft +
                       "次");
}

void VisitGeneralDialog::visit(const General& general) {
  if (visit_) return;
  const ShopVisit visit{tables(), user().player(), user().now()};
  const auto offer = generals.offer(visit, general.id);
  if (const auto no = offer ? quote(visit, generals, *offer, 1).refusal : std::nullopt) {
    return showRefusal(*no);
  }
  visit_ = requests().send("offer.buy",
                           {{"shop", generals.terms().name}, {"offer", general.id}, {"count", 1}},
                           [](const Reply& reply) { toastAwards(reply.awards()); });
}
