#include "view/Alert.h"

#include <algorithm>

#include "engine/Log.h"
#include "manager/Game.h"
#include "view/common/StandardButton.h"
#include "view/style/Type.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kTextWidth = 380;
constexpr Size kFrame{431, 255};
constexpr float kHeader = 70, kFooter = 95;  // the title's share of the frame, and the buttons'

std::unique_ptr<Text> message(const std::string& string) {
  if (string.empty()) warn("an empty message");
  auto text = std::make_unique<Text>();
  text->setStyle(type::text());
  text->setText(string);
  if (text->size().width > kTextWidth) {
    text->setAlign(Align::Center, Align::Center);
    text->setBox(Size{kTextWidth, 0});
  }
  return text;
}

}  // namespace

Alert::Alert(Question question) : BaseDialog("view/alert/BaseAlert") {
  Node& panel = layout().find("alertPanel");
  panel.find("Title").setVisible(false);
  panel.find<Text>("titleTxt").setText(question.title);

  Size size = question.contentSize;
  if (!question.content) {
    question.content = message(question.text);
    question.content->setName("message");
    size = question.content->size();
  }
  height_ = std::max(kFrame.height, kHeader + size.height + kFooter);
  const float width = std::max(kFrame.width, size.width + 50), top = height_ / 2;
  for (const char* face : {"background", "borderImage"}) {
    panel.find(face).setSize({width, height_});
    panel.find(face).setPosition({});
  }
  panel.find("txtBg").setPosition({0, top - 34});
  panel.find("titleTxt").setPosition({0, top - 34});
  Node& content = panel.add(std::move(question.content));
  content.setPosition({0, (kFooter - kHeader) / 2});

  const auto button = [&](StandardButton::Skin skin, const char* name, const std::string& caption,
                          float x, std::function<void()> click) {
    auto& made = panel.make<StandardButton>(skin, caption, std::move(click));
    made.setName(name);
    made.setPosition({x, -top + 52});
  };
  if (!question.yes) {
    button(StandardButton::Skin::Red, "confirmBtn", question.confirm, 0, [this] { close(); });
    closeOutside();
    return;
  }
  button(StandardButton::Skin::Blue, "cancelBtn", question.cancel, -95, [this] { close(); });
  button(StandardButton::Skin::Red, "confirmBtn", question.confirm, 95,
         [this, yes = forOpener(std::move(question.yes))] {
           close();
           Requests::agreed(yes);
         });
}

void Alert::fit() {
  BaseDialog::fit();
  // Designed off the middle.
  layout().find("alertPanel").setPosition({layout().size().width / 2, layout().size().height / 2});
}

void notice(std::string_view text) {
  openView<Alert>(Alert::Question{.text = std::string(text)});
}

void confirm(std::string_view text, std::function<void()> yes) {
  openView<Alert>(Alert::Question{.text = std::string(text), .yes = std::move(yes)});
}
