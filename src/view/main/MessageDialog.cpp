#include "view/main/MessageDialog.h"

#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "model/MessageModel.h"
#include "rules/Texts.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/Rim.h"
#include "view/style/Type.h"

MessageDialog::MessageDialog(NoticeKind kind) : BaseDialog("view/main/MessageDialog"), kind_(kind) {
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
  content.setText(mailText(tables(), notice.text, notice.parameters));
  find<Text>("Time").setText(momentText(notice.time, user().now()));
  leadsTo_ = notice.leadsTo;
  find("Check").setVisible(leadsTo_ != ModuleType::None);
  requests().tell("notice.see", {{"notice", id}});
}
