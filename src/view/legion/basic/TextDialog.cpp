#include "view/legion/basic/TextDialog.h"

#include "engine/Text.h"
#include "model/LegionModel.h"
#include "view/common/StandardButton.h"
#include "widget/InputBox.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

TextDialog::TextDialog(Content content)
    : BaseDialog("view/legion/TextDialog"),
      content_(std::move(content)),
      text_(addInput(find("input"), "请输入内容", int(content_.longest))) {
  find<Text>("hint").setText(content_.hint);
  draft_.open(content_.request, content_.text);
  blueButton(find("container"), "取消", [this] {
    draft_.drop();
    close();
  });
  redButton(find("container"), content_.action, [this] {
    if (request_) return;
    request_ = legionModel().ask(content_.request, {{"text", text_.text()}}, [this](const Reply&) {
      toast(content_.done);
      draft_.drop();
      close();
    });
  });
  useFrame(1, content_.title);
  useMaterial(Material::Canvas);
}

void writeAnnouncement() {
  openView<TextDialog>(TextDialog::Content{.title = "Resources/legion/title_notice.png",
                                           .hint = "公告显示在军团主界面，所有成员可见",
                                           .text = legionModel().state().card.announcement,
                                           .longest = longestAnnouncement,
                                           .request = "legion.announce",
                                           .done = "公告已发布"});
}

void writeToMembers() {
  openView<TextDialog>(
      TextDialog::Content{.title = "Resources/legion/title_mail.png",
                          .hint = "发送给全体成员，每日" + std::to_string(legionMailsADay) + "封",
                          .action = "发送",
                          .longest = longestLegionMail,
                          .request = "legion.write",
                          .done = "军团邮件已发出"});
}
