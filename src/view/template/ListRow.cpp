#include "view/template/ListRow.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "view/common/AwardRow.h"

ListRow::ListRow(const Content& content) : BaseItem("view/template/ListRow") {
  float left = 24;
  if (!content.icon.empty()) {
    fitPicture(find<ImageView>("icon"), content.icon);
    left = find("name").position().x;
  }
  find("icon").setVisible(!content.icon.empty());
  const bool alone = content.value.empty() && content.detail.empty();
  const float more = content.isWordy ? 150 : 0;
  const float right = !content.awards.empty() ? 390 + more : alone ? 590 : 420;
  for (const auto& [node, text] : {std::pair{"name", &content.name}, {"line", &content.line}}) {
    auto& words = find<Text>(node);
    words.setPosition({left, words.position().y});
    words.setText(*text);
    if (constexpr float kLeastScale = 0.7f; words.size().width * kLeastScale > right - left) {
      words.setMaxLines(1);  // smaller letters couldn't be read
      words.setBox(Size{right - left, 0});
    }
    words.setMaxWidth(right - left);
  }
  find<Text>("value").setText(content.value);
  auto& detail = find<Text>("detail");
  detail.setText(content.detail);
  detail.setTextColor(content.detailColor);
  // What stands alone stands in the row's middle.
  for (const auto& [first, second] : {std::pair{"name", "line"}, {"value", "detail"}}) {
    if (find<Text>(second).text().empty()) find(first).setPosition({find(first).position().x, 48});
  }
  Node& awards = find("awards");
  awards.setPosition(awards.position() + Vec2{more, 0});
  showAwardRow(awards, content.awards, content.isWordy ? 2 : 4);
}

void ListRow::stamp() {
  auto& stamp = make<Sprite>("Resources/common/img/D_12.png");
  stamp.setName("done");
  stamp.setScale(0.7f);
  stamp.setPosition(find("redBtn").position());
}

void ListRow::closeUp() {
  find("blueBtn").setPosition(find("redBtn").position());
}
