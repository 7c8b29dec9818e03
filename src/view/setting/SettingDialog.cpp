#include "view/setting/SettingDialog.h"

#include "controller/LoginController.h"
#include "manager/Game.h"
#include "rules/Account.h"
#include "utils/VxPlaySound.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/exchange/ExCDKeyDialog.h"
#include "view/login/AnnouncementDialog.h"
#include "view/login/BindAccountDialog.h"
#include "view/login/DistrictCell.h"
#include "view/login/DistrictDialog.h"
#include "view/mail/MailDialog.h"
#include "view/setting/BlackListView.h"
#include "view/setting/GameHelpDialog.h"
#include "view/setting/PushListDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {
const Entrance entrance{ModuleType::Settings, [] { openView<SettingDialog>(); }};
}

SettingDialog::SettingDialog()
    : BaseDialog("view/setting/SettingDialog"),
      changed_(loginModel().onChange([this] { show(); })) {
  find<Button>("changeServer").onClick([this] { changeDistrict(); });
  find<Button>("announceBtn").onClick([] { openView<AnnouncementDialog>(); });
  find<Button>("soundBtn").onClick([this] {
    settings().setSounds(!settings().sounds());
    switchSounds(settings().sounds());
    showSounds();
  });
  find<Button>("accountBtn").onClick([] { openView<BindAccountDialog>(); });
  find<Button>("helpBtn").onClick([] { openView<GameHelpDialog>(); });
  find<Button>("pushBtn").onClick([] { openView<PushListDialog>(); });
  find<Button>("giftBtn").onClick([] { openView<ExCDKeyDialog>(); });
  find<Button>("cusServiceBtn").onClick([] { openView<MailDialog>(serviceName); });
  find<Button>("chatBtn").onClick([] { openView<BlackListView>(); });
  // The design's are all red, which is kept for what acts: here only the change of server.
  for (const char* name : {"announceBtn", "soundBtn", "accountBtn", "helpBtn", "pushBtn", "giftBtn",
                           "cusServiceBtn", "chatBtn"}) {
    find<Button>(name).setPictures("Resources/common/button/btn_4.png",
                                   "Resources/common/button/anniulan02.png",
                                   "Resources/common/button/anniuhui.png");
  }
  show();
  showSounds();
  useFrame(1, "Resources/setting/title.png");
  closeOutside();
}

void SettingDialog::show() {
  const RememberedAccount* account = loginModel().account();
  const auto fill = [this](const char* node, const std::string& words) {
    auto& text = find<Text>(node);
    text.setMaxWidth(200);
    text.setText(words);
  };
  fill("account", account ? account->label() : "");
  fill("id", std::to_string(int64_t(user().commander().id)));
  const DistrictInfo* district = loginModel().district();
  fill("server", district ? std::to_string(district->number) + "服" : "");
  find<Text>("binding").setText(account && !account->account.name.empty() ? "已绑定" : "未绑定");
}

void SettingDialog::showSounds() {
  find<Sprite>("sound_text")
      .setPicture(settings().sounds() ? "Resources/setting/guanbiyinyue.png"
                                      : "Resources/common/txt/kaiqiyinyue.png");
}

void SettingDialog::changeDistrict() {
  const auto pick = [](int chosen) {
    const DistrictInfo* played = loginModel().district();
    if (played && played->number == chosen) return toast("您当前就在这个服务器");
    const DistrictInfo* district = loginModel().findDistrict(chosen);
    if (district && district->head != 0) return enterGame(chosen);
    confirm("您在该服务器还没有角色，要去创建一个吗？", [chosen] { enterGame(chosen); });
  };
  // The player's role may be younger than the list.
  loginService().listDistricts([pick, opener = life()] {
    if (!opener.expired()) openView<DistrictDialog>(pick);
  });
}
