#include "view/examine/ExamineDialog.h"

#include "manager/Game.h"
#include "utils/HeadPicture.h"
#include "view/examine/ExamineAchievement.h"
#include "view/examine/ExamineFormation.h"
#include "view/examine/ExamineSoul.h"
#include "view/examine/ExamineTech.h"
#include "view/mail/MailDialog.h"
#include "widget/ViewStack.h"

namespace {
constexpr Vec2 kTabs{117, 530};
}

ExamineDialog::ExamineDialog(Profile profile)
    : BaseDialog("view/examine/ExamineDialog"),
      profile_(std::move(profile)),
      page_(find("panel").make<Node>("page")) {
  const PlayerCard& player = profile_.player;
  auto& name = find<Text>("userName");
  name.setMaxWidth(200);
  name.setText(player.name);
  find<Text>("level").setText("Lv." + std::to_string(player.level));
  find<Text>("rank").setText(profile_.place ? "排名 " + std::to_string(profile_.place)
                                            : "暂无排名");
  find<ImageView>("userIcon").setPicture(headPicture(player.head));
  auto& legion =
      find("headerBG")
          .make<Text>(player.legion.empty() ? "未加入军团" : "军团：" + player.legion, 22);
  legion.setName("legion");
  legion.setMaxWidth(380);
  legion.setAnchor({0, 0.5f});
  legion.setPosition({170, 22});
  auto& mail = find<Widget>("mailBtn");
  mail.setVisible(player.id != user().commander().id);
  mail.onClick([name = player.name] { openView<MailDialog>(name); });

  Node& tabs = find("panel").make<Node>("tabs");
  tabs.setPosition(kTabs);
  tabs_.makeRow(tabs, TabButton::Width::Medium, {"阵容", "成就", "军魂", "科技"});
  useFrame(1, "Resources/examine/title.png");
  closeOutside();
  tabs_.select(0);
}

void ExamineDialog::showPage(int tab) {
  page_.removeChildren();
  if (tab == 0) page_.make<ExamineFormation>(profile_);
  if (tab == 1) page_.make<ExamineAchievement>(profile_);
  if (tab == 2) page_.make<ExamineSoul>(profile_);
  if (tab == 3) page_.make<ExamineTech>(profile_);
}

void examine(PlayerId player) {
  static PendingReply asking;  // only the last one is awaited
  asking = requests().send("profile.view", {{"player", player}}, [](const Reply& reply) {
    openView<ExamineDialog>(reply.get<Profile>("profile"));
  });
}
