#include "module/chat/Widget.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "view/Entrance.h"
#include "view/style/Type.h"

namespace {
constexpr Size kStrip{400, 42};
constexpr float kText = 58, kRoom = kStrip.width - kText - 10, kDots = 20;
}  // namespace

ChatWidget::ChatWidget() : Node("chat"), changed_(model_->onChange([this] { show(); })) {
  auto& strip = make<ImageView>();
  strip.setName("chatBtn");
  strip.setPicture("Resources/chat/strip.png");
  strip.setAnchor({0, 0.5f});
  strip.setSize(kStrip);
  strip.onClick([] { openModule(ModuleType::Chat); });
  make<Sprite>("Resources/chat/entry.png").setPosition({30, 2});

  window_ = &make<Panel>();
  window_->setClipping(true);
  window_->setPosition({kText, -kStrip.height / 2});
  line_ = &window_->make<Text>();
  line_->setName("lastLine");
  line_->setStyle(type::small());
  line_->setAnchor({0, 0.5f});
  line_->setPosition({0, kStrip.height / 2});
  dots_ = &make<Text>("…");
  dots_->setAnchor({0, 0.5f});
  show();
}

void ChatWidget::show() {
  const ChatLine* line = model_->latest();
  if (!line)
    line_->setText("与其他指挥官聊聊");
  else if (line->fight)
    showLine(*line_, *line);
  else if (line->channel == Channel::Private)
    line_->setText((line->from.id == user().commander().id ? "对" + line->to.name + "说："
                                                           : line->from.name + "对您说：") +
                   line->text);
  else
    line_->setText(line->from.name + "：" + line->text);

  // A longer line ends behind a whole letter.
  const bool isCut = line_->size().width > kRoom;
  float end = kRoom;
  if (isCut) {
    size_t letters = line_->letterAt({kRoom - kDots, 0});
    if (line_->caret(letters).x > kRoom - kDots) --letters;
    end = line_->caret(letters).x;
  }
  window_->setSize({end, kStrip.height});
  dots_->setVisible(isCut);
  dots_->setPosition({kText + end, 0});
}
