#include "module/chat/InputNameDialog.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/Lengths.h"
#include "rules/talk/Chat.h"
#include "view/common/StandardButton.h"
#include "view/template/Parts.h"
#include "widget/InputBox.h"

namespace {
constexpr size_t kKnown = 4;
}

InputNameDialog::InputNameDialog(const std::vector<std::string>& known,
                                 std::function<void(const std::string&)> chosen)
    : BaseDialog("view/chat/InputNameDialog"),
      chosen_(std::move(chosen)),
      name_(addInput(find("Image_3"), "请输入对方的名字", int(longestRoleName))) {
  find<Button>("Btn_ok").onClick([this] { choose(); });
  auto& reset = find<Button>("Btn_reset");
  orderAnswers(find<Button>("Btn_ok"), reset);
  const auto follow = [this, &reset] { reset.setEnabled(!name_.text().empty(), "还没有输入名字"); };
  follow();
  reset.onClick([this, follow] {
    name_.setText("");
    follow();
  });
  name_.onChange(follow);
  name_.onEnter([this] { choose(); });
  if (!known.empty()) {
    auto& title = find("Image_3").make<Text>("最近聊过", 20);
    title.setTextColor(ink::kQuiet);
    title.setPosition({200, -104});
  }
  for (size_t i = 0; i < std::min(known.size(), kKnown); ++i) {
    auto& button = find("Image_3").make<StandardButton>(StandardButton::Skin::Blue, known[i],
                                                        [this, name = known[i]] {
                                                          name_.setText(name);
                                                          choose();
                                                        });
    button.setName("known" + std::to_string(i + 1));
    button.setPosition({i % 2 ? 300.f : 100.f, -150 - 76 * float(i / 2)});
  }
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
