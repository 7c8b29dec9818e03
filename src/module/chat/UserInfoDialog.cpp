#include "module/chat/UserInfoDialog.h"

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "module/chat/BlockDialog.h"
#include "module/chat/MainView.h"
#include "rules/talk/Profile.h"
#include "utils/HeadPicture.h"
#include "view/battle/showFight.h"
#include "view/examine/ExamineDialog.h"
#include "view/mail/MailDialog.h"
#include "widget/ViewStack.h"

UserInfoDialog::UserInfoDialog(const PlayerCard& player)
    : BaseDialog("view/chat/UserInfoDialog"), id_(player.id) {
  auto& name = find<Text>("Text_name");
  name.setMaxWidth(320);
  name.setText(player.name);
  auto& legion = find<Text>("Text_1_0_0_0");
  legion.setMaxWidth(210);
  legion.setVisible(false);
  auto& head = find<ImageView>("Image_icon");
  head.setPicture(headPicture(player.head));
  head.setSize({140, 140});

  find<Button>("Btn_private").onClick([this, name = player.name] {
    close();
    openPrivateChat(name);
  });
  find<Button>("Btn_email").onClick([name = player.name] { openView<MailDialog>(name); });
  find<Button>("Btn_info").onClick([id = player.id] { examine(id); });
  find<Button>("Btn_battle").onClick([this, id = player.id] {
    if (drill_) return;
    drill_ = requests().send("drill.start", {{"player", id}},
                             [](const Reply& reply) { showFight(reply); });
  });
  auto& block = find<Button>("Btn_block");
  block.setEnabled(!user().get<Blacklist>().players.contains(player.id), wordsOf(blockedByYou));
  block.onClick([this, player] {
    close();
    openView<BlockDialog>(player);
  });
  useFrame(5);
  closeOutside();
  resumed();
}

// A line of chat remembers the legion that its writer belonged to then.
void UserInfoDialog::resumed() {
  profile_ = requests().sendQuietly("profile.view", {{"player", id_}}, [this](const Reply& reply) {
    const std::string name = reply.get<Profile>("profile").player.legion;
    auto& legion = find<Text>("Text_1_0_0_0");
    legion.setText(name.empty() ? "未加入军团" : name);
    legion.setVisible(true);
  });
}
