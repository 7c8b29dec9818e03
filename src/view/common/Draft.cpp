#include "view/common/Draft.h"

#include <map>

#include "manager/Game.h"

namespace {

// One device may have several commanders.
std::map<std::string, std::string>& drafts() {
  static std::map<PlayerId, std::map<std::string, std::string>> all;
  return all[user().commander().id];
}

}  // namespace

Draft::Draft(TextField& field) : field_(field) {
  field_.onChange([this] {
    if (field_.text() == start_)
      drop();
    else
      drafts()[name_] = field_.text();
  });
}

void Draft::open(std::string name, std::string start) {
  name_ = std::move(name);
  start_ = std::move(start);
  const auto left = drafts().find(name_);
  field_.setText(left == drafts().end() ? start_ : left->second);
}

void Draft::takeAlong(std::string name) {
  const std::string typed = field_.text();
  if (!typed.empty() && !drafts().contains(name)) {
    drop();
    drafts()[name] = typed;
  }
  open(std::move(name));
}

void Draft::drop() {
  drafts().erase(name_);
}
