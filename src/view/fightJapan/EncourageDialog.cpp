#include "view/fightJapan/EncourageDialog.h"

#include "command/RefusalCommand.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Texts.h"
#include "rules/modes/Expedition.h"
#include "view/fightJapan/ExchangeDialog.h"
#include "view/template/Parts.h"
#include "widget/Amount.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

// "攻击+" and so on, in the order of the boosts.
constexpr int kEffects[] = {13019, 13020, 13021, 13022, 13023, 13024};
constexpr const char* kWords[] = {
    "干了这杯，弟兄们冲锋更有劲！",
    "战车伤得重？试试抢修，每胜一场恢复更多生命。",
    "酒不够的话，点右边的加号去远征商店看看。",
    "越往后的敌人越强，鼓舞要趁早！",
};
constexpr float kTalking = 5;

}  // namespace

EncourageDialog::EncourageDialog()
    : BaseDialog("view/fightJapan/EncourageDialog"), changed_(user().onChange([this] { show(); })) {
  for (int kind = 0; kind < boostCount; ++kind) {
    auto& button = find<Button>("encourageBtn" + std::to_string(kind + 1));
    auto& step = button.make<Text>("+" + std::to_string(boostStep(Boost{kind})) + "%", 22);
    step.setName("step");
    step.setTextColor(ink::kGreen);
    step.setPosition({206, 108});
    button.onClick([this, kind] {
      if (const auto no = whyNotBoost(user().player(), Boost{kind}, user().now())) {
        return showRefusal(*no);
      }
      request_ = requests().send("expedition.boost", {{"boost", kind}});
    });
  }
  find<Button>("buyWhiskyBtn").onClick([] { openView<ExchangeDialog>(); });
  find<Button>("girlBtn").onClick([this] { talk(); });
  Node& officer = find("GW_12_1");
  officer.setScale(0.84f);  // her coat would lie below the effects
  officer.setPosition(officer.position() - Vec2{16, 22});
  find("sayBg").setVisible(false);  // it would lie over the hint
  useFrame(1, "Resources/fight_japan/encourage.png");
  closeOutside();
  show();
}

void EncourageDialog::show() {
  const auto& run = user().get<Expedition>();
  showWhole(find<Text>("totalWhiskyTxt"), user().amount(AwardType::Whisky), 120);
  for (int kind = 0; kind < boostCount; ++kind) {
    const std::string number = std::to_string(kind + 1);
    const Boost boost{kind};
    const bool complete = run.boosts[size_t(kind)] >= boostsOfAKind;
    find("encourageBtn" + number).setDimmed(complete);
    find<Text>("valueTxt" + number)
        .setText(complete ? "已满" : std::to_string(boostPrice(run, boost)));
    find<Text>("effectTxt" + number)
        .setText(clientText(tables(), kEffects[kind]) + std::to_string(boostOf(run, boost)) + "%");
  }
}

void EncourageDialog::talk() {
  find<Text>("sayContentTxt").setText(kWords[lastWords_++ % std::size(kWords)]);
  find("sayBg").setVisible(true);
  find("Text_7").setVisible(false);
  talking_ = ticker().after(kTalking, [this] {
    find("sayBg").setVisible(false);
    find("Text_7").setVisible(true);
  });
}
