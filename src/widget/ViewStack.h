#pragma once

#include <memory>

#include "view/BaseView.h"

// The open screens, the topmost last. They live in the display's first layer; notices that lie over
// all of them in the second.
class ViewStack {
 public:
  ViewStack();
  ~ViewStack();

  BaseView& open(std::unique_ptr<BaseView> view);
  void close(BaseView& view);
  void closeAbove(BaseView& view);  // back to a screen further down
  void closeAll();
  void back();  // the back key

  BaseView* top() const;
  BaseView* first() const;                      // main screen of the scene
  BaseView* find(std::string_view name) const;  // topmost screen of this name, or null
  BaseView* below(const BaseView& view) const;  // the next one further down, or null
  bool interruptible() const;                   // whether all open screens allow announcements
  SoundType music() const;
  Node& notices() { return *notices_; }

  // Called when another screen comes to lie on top.
  [[nodiscard]] Subscription onTopChange(std::function<void()> listener) {
    return topChanged_.listen(std::move(listener));
  }

 private:
  void refresh();  // hides screens below an opaque one

  Node* layer_;
  Node* notices_;
  Subscription resized_;
  Signal<> topChanged_;
};

ViewStack& views();
void setViews(ViewStack* stack);  // called by the application

template <class View, class... Args>
View& openView(Args&&... args) {
  return static_cast<View&>(views().open(std::make_unique<View>(std::forward<Args>(args)...)));
}
