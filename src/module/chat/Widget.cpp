#include "module/chat/Widget.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "view/Entrance.h"

namespace {
constexpr Size kStrip{400, 42};
constexpr float kText = 58;
}  // namespace

ChatWidget::ChatWidget() : Node("chat"), changed_(model_->onChange([this] { show(); })) {
  auto& strip = make<ImageView>();
  strip.setName("chatBtn");
  strip.setPicture("Resources/chat/strip.png");
  strip.setAnchor({0, 0.5f});
  strip.setSize(kStrip);
  strip.onClick([] { openModule(ModuleType::Chat); });
  make<Sprite>("Resources/chat/entry.png").setPosition({30, 2});

  auto& window = make<Panel>();
  window.setClipping(true);
  window.setPosition({kText, -kStrip.height / 2});
  window.setSize({kStrip.width - kText - 10, kStrip.height});
  line_ = &window.make<Text>();
  line_->setName("lastLine");
  line_->setStyle({.size = 20, .outline = TextOutline{{0, 0, 0}, 1}});
  line_->setAnchor({0, 0.5f});
  line_->setPosition({0, kStrip.height / 2});
  show();
}

void ChatWidget::show() {
  const ChatLine* line = model_->latest();
  if (!line)
    line_->setText("与其他指挥官聊聊");
  else if (line->fight)
    showLine(*line_, *line);
  else
    line_->setText(line->from.name + "：" + line->text);
}
