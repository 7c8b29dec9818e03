#include "view/common/Draft.h"

#include <algorithm>

#include "manager/Game.h"

std::vector<BegunText> begunTexts() {
  return settings().begunTexts(user().commander().id);
}
void keepText(BegunText text) {
  settings().keep(user().commander().id, std::move(text));
}
void dropText(const std::string& name) {
  settings().drop(user().commander().id, name);
}

Draft::Draft(TextField& field) : field_(field) {
  field_.onChange([this] {
    if (field_.text() == start_)
      drop();
    else
      keepText({.name = name_, .text = field_.text()});
  });
}

void Draft::open(std::string name, std::string start) {
  name_ = std::move(name);
  start_ = std::move(start);
  const auto texts = begunTexts();
  const auto left = std::ranges::find(texts, name_, &BegunText::name);
  field_.setText(left == texts.end() ? start_ : left->text);
}

void Draft::takeAlong(std::string name) {
  const std::string typed = field_.text();
  const auto texts = begunTexts();
  if (!typed.empty() && std::ranges::find(texts, name, &BegunText::name) == texts.end()) {
    drop();
    keepText({.name = name, .text = typed});
  }
  open(std::move(name));
}

void Draft::drop() {
  dropText(name_);
}
