/*
 * Keeps the open screens as children of one display layer, bottom first, so the layer itself is
 * the list that the lookups walk. Opening or closing a screen changes the children, then refresh()
 * works out anew who is seen and who is top, and only then do the screen that has come up and the
 * listeners hear of it. views() throws until setViews() has been given a stack.
 */
#include "widget/ViewStack.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Display.h"

namespace {
ViewStack* current = nullptr;
}

ViewStack& views() {
  if (!current) throw std::logic_error("no screens can be opened yet");
  return *current;
}

void setViews(ViewStack* stack) {
  current = stack;
}

ViewStack::ViewStack() {
  Node& stage = Display::get().stage();
  layer_ = &stage.make<Node>("views");
  notices_ = &stage.make<Node>("notices");
  resized_ = Display::get().resized.listen([this] {
    for (const auto& view : layer_->children()) static_cast<BaseView&>(*view).fit();
  });
}

ViewStack::~ViewStack() {
  // A stack set in the meantime stays current.
  if (current == this) current = nullptr;
}

BaseView* ViewStack::top() const {
  const auto open = layer_->children();
  return open.empty() ? nullptr : static_cast<BaseView*>(open.back().get());
}

BaseView* ViewStack::first() const {
  const auto open = layer_->children();
  return open.empty() ? nullptr : static_cast<BaseView*>(open.front().get());
}

BaseView* ViewStack::find(std::string_view name) const {
  const auto open = layer_->children();
  const auto view = std::find_if(open.rbegin(), open.rend(),
                                 [&](const auto& view) { return view->name() == name; });
  return view == open.rend() ? nullptr : static_cast<BaseView*>(view->get());
}

BaseView* ViewStack::below(const BaseView& view) const {
  // With A, B and C open, C gives B; A, the lowest, gives null, as does a screen that isn't open.
  BaseView* last = nullptr;
  for (const auto& open : layer_->children()) {
    if (open.get() == &view) return last;
    last = static_cast<BaseView*>(open.get());
  }
  return nullptr;
}

BaseView& ViewStack::open(std::unique_ptr<BaseView> view) {
  touches().cancel();
  BaseView& opened = layer_->add(std::move(view));
  opened.fit();
  refresh();
  topChanged_();
  return opened;
}

void ViewStack::close(BaseView& view) {
  if (view.parent() != layer_) return;  // closed already
  // Asked before the removal, since afterwards top() is already the next screen. Closing one
  // further down resumes nobody.
  const bool wasTop = top() == &view;
  view.remove();
  refresh();
  if (!wasTop || !top()) return;
  top()->resumed();
  topChanged_();
}

void ViewStack::closeAbove(BaseView& view) {
  // A screen outside the layer would never become top, and the loop would remove all.
  if (view.parent() != layer_ || top() == &view) return;
  while (top() && top() != &view) top()->remove();
  refresh();
  if (!top()) return;
  top()->resumed();
  topChanged_();
}

void ViewStack::closeAll() {
  while (top()) {
    top()->remove();
  }
}

bool ViewStack::interruptible() const {
  const auto open = layer_->children();
  // With nothing open all_of alone would say yes.
  return !open.empty() && std::all_of(open.begin(), open.end(), [](const auto& view) {
    return static_cast<BaseView&>(*view).interruptible();
  });
}

SoundType ViewStack::music() const {
  const auto open = layer_->children();
  for (auto view = open.rbegin(); view != open.rend(); ++view) {
    if (const auto music = static_cast<BaseView&>(**view).music()) return *music;
  }
  return SoundType::City;
}

void ViewStack::back() {
  // What lies over all screens and takes touches, such as the curtain, keeps the key from them too.
  const Rect screen = Display::get().screen();
  const bool covered = TouchRouter::at(*notices_, {screen.width / 2, screen.height / 2});
  if (!covered && top()) top()->back();
}

void ViewStack::refresh() {
  touches().changed();
  const auto open = layer_->children();
  // Goes from the top down: the first opaque screen is still shown itself, and what lies under it
  // is hidden.
  bool seen = true;
  for (auto view = open.rbegin(); view != open.rend(); ++view) {
    (*view)->setVisible(seen);
    static_cast<BaseView&>(**view).setTop(view == open.rbegin());
    if (static_cast<BaseView&>(**view).opaque()) seen = false;
  }
}
