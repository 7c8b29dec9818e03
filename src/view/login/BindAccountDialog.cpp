#include "view/login/BindAccountDialog.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/Account.h"
#include "rules/Lengths.h"
#include "view/common/AwardRow.h"
#include "view/login/AgreeDialog.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

BindAccountDialog::BindAccountDialog()
    : BaseDialog("view/login/BindAccountDialog"),
      account_(find<TextField>("accountTxt")),
      password_(find<TextField>("passwordTxt")),
      changed_(loginModel().onChange([this] { show(); })) {
  // The layout's limit is shorter, and would cut a password that the rules allow.
  account_.setMaxLength(int(longestAccountName));
  password_.setMaxLength(int(longestPassword));
  auto& clear = find("tick_1");
  find<Widget>("showPWBtn").onClick([this, &clear] {
    clear.setVisible(!clear.visible());
    password_.setPassword(!clear.visible());
  });
  auto& agreed = find("tick_2");
  find<Widget>("agreeBtn").onClick([&agreed] { agreed.setVisible(!agreed.visible()); });
  find<Widget>("agreeText").onClick([] { openView<AgreeDialog>(); });
  find<Widget>("finishBtn").onClick([this] { finish(); });
  password_.onEnter([this] { finish(); });
  find<Widget>("closeBtn").onClick([this] { close(); });
  find<Button>("receiveBtn").onClick([] {
    loginService().claimBindReward([](const AwardList& awards) { showAwards(awards); });
  });

  Node& container = find("container");
  const auto write = [&](const char* words, const TextStyle& style, Vec2 place) {
    auto& text = container.make<Text>(words);
    text.setStyle(style);
    text.setPosition(place);
  };
  write("绑定账号", type::title(ink::kGold), {145, 214});
  write("更换设备也能继续征战，首次绑定还可领取", type::text(ink::kGold), {145, -168});
  // The design's picture shows nothing of this.
  auto& frame = container.make<ImageView>();
  frame.setPicture("Resources/common/frame/kuang02.png");
  frame.setSlice(Rect{153, 129, 159, 133});
  frame.setSize({900, 655});
  container.make<Sprite>("Resources/guide/role/img_head_2.png").setPosition({-226, -96});
  auto& cross = container.make<Sprite>("Resources/common/button/guanbi01.png");
  cross.setScale(0.75f);
  cross.setPosition(find("closeBtn").position() + Vec2{14, 20});
  Node& awards = container.make<Node>("awards");
  awards.setPosition({0, -240});
  awards.setScale(0.85f);
  showAwardRow(awards, bindReward());
  show();
}

void BindAccountDialog::show() {
  const RememberedAccount* account = loginModel().account();
  const bool bound = account && !account->account.name.empty();
  const bool rewarded = bound && account->account.rewarded;
  find("bindInfo").setVisible(!bound);
  find("finishTip").setVisible(bound);
  find("receiveBtn").setVisible(!rewarded);
  find<Button>("receiveBtn").setEnabled(bound, wordsOf(notBound));
  find("hasReceiveTip").setVisible(rewarded);
}

void BindAccountDialog::finish() {
  if (!find("tick_2").visible()) return toast("请先阅读并同意用户服务协议");
  loginService().bind(account_.text(), password_.text());
}
