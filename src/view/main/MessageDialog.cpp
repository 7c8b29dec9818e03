#include "view/main/MessageDialog.h"

#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "model/MessageModel.h"
#include "rules/Texts.h"
#include "rules/battle/FightRecord.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/battle/showFight.h"
#include "view/common/Rim.h"
#include "view/style/Type.h"

namespace {
constexpr Vec2 kWatch{16, -3.5f};  // across from the time
}

MessageDialog::MessageDialog(NoticeKind kind)
    : BaseDialog("view/main/MessageDialog"),
      kind_(kind),
      watch_(find("Panel_2").make<Widget>("watch")) {
  auto& caption = watch_.make<Text>("点击观看", 24);
  caption.setTextColor(ink::kGreen);
  watch_.setSize({110, 48});
  caption.setPosition({48, 24});
  watch_.setPosition(kWatch);
  watch_.onClick([this] { request_ = watchFight(fight_); });
  find<Widget>("Next").onClick([this] { next(); });
  find<Widget>("Check").onClick([this] {
    if (leadsTo_ != ModuleType::None) goToModule(leadsTo_);
  });
  find<ScrollView>("ScrollView_1").setDirection(ScrollView::Direction::Vertical);
  addRim(find("BG"));
  useCloseControl();
  closeOutside();
  next();
}

// The last one closes the viewer.
void MessageDialog::next() {
  const auto notices = noticesOf(kind_);
  if (notices.empty()) return close();
  const auto& [id, notice] = notices.front();
  auto& content = find<Text>("Content");
  content.setStyle(type::text());
  content.setBox(Size{536, 0});
  const bool revenge = offersRevenge(notice);
  content.setText(mailText(tables(), notice.text, notice.parameters) +
                  (revenge ? "您还可以前去复仇！" : ""));
  find<Text>("Time").setText(momentText(notice.time, user().now()));
  leadsTo_ = revenge ? ModuleType::Plunder : notice.leadsTo;
  fight_ = notice.fight;
  watch_.setVisible(fight_ && mayWatch(notice.time, user().now()));
  find("Check").setVisible(leadsTo_ != ModuleType::None);
  requests().tell("notice.see", {{"notice", id}});
}
