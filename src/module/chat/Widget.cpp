#include "module/chat/Widget.h"

#include "manager/Game.h"
#include "view/Entrance.h"
#include "view/style/Type.h"

namespace {
constexpr float kOneLine = 42, kText = 58;
}

ChatWidget::ChatWidget()
    : Node("chat"),
      strip_(make<ImageView>()),
      line_(make<Text>()),
      changed_(model_->onChange([this] { show(); })),
      read_(user().onChange([this] { show(); })) {
  strip_.setName("chatBtn");
  strip_.setPicture("Resources/chat/strip.png");
  strip_.setAnchor({0, 1});
  strip_.onClick([] { openModule(ModuleType::Chat); });
  make<Sprite>("Resources/chat/entry.png").setPosition({30, 2 - kOneLine / 2});

  line_.setName("lastLine");
  line_.setStyle(type::small());
  line_.setAnchor({0, 0.5f});
  line_.setBox(Size{size.width - kText - 10, 0});
  line_.setMaxLines(2);
  show();
}

void ChatWidget::show() {
  const ChatLine* line = model_->latest();
  if (!line)
    line_.setText("与其他指挥官聊聊");
  else if (line->fight)
    showLine(line_, *line);
  else if (line->channel == Channel::Private)
    line_.setText((line->from.id == user().commander().id ? "对" + line->to.name + "说："
                                                          : line->from.name + "对您说：") +
                  line->text);
  else
    line_.setText(line->from.name + "：" + line->text);

  const float height = line_.size().height > kOneLine ? size.height : kOneLine;
  strip_.setSize({size.width, height});
  line_.setPosition({kText, -height / 2});
}
