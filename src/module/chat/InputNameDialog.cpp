#include "module/chat/InputNameDialog.h"

#include "manager/Game.h"
#include "rules/talk/Chat.h"
#include "widget/InputBox.h"

InputNameDialog::InputNameDialog(std::function<void(const std::string&)> chosen)
    : BaseDialog("view/chat/InputNameDialog"),
      chosen_(std::move(chosen)),
      name_(addInput(find("Image_3"), "请输入对方的名字", 12)) {
  find<Button>("Btn_ok").onClick([this] { choose(); });
  auto& reset = find<Button>("Btn_reset");
  reset.setEnabled(false);
  reset.onClick([this, &reset] {
    name_.setText("");
    reset.setEnabled(false);
  });
  name_.onChange([this, &reset] { reset.setEnabled(!name_.text().empty()); });
  name_.onEnter([this] { choose(); });
  useFrame(5);
  closeOutside();
}

void InputNameDialog::choose() {
  if (meeting_) return;
  meeting_ = requests().send("chat.meet", {{"to", name_.text()}}, [this](const Reply& reply) {
    const std::string name = reply.get<PlayerCard>("player").name;
    const auto chosen = forOpener([chosen = chosen_, name] { chosen(name); });
    close();
    chosen();
  });
}
