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
  BaseView* first() const;                      // the scene's own
  BaseView* find(std::string_view name) const;  // the topmost of that name, or null
  bool interruptible() const;                   // whether no screen minds an announcement
  SoundType music() const;
  Node& notices() { return *notices_; }

  // After another screen came to lie on top.
  [[nodiscard]] Subscription onTopChange(std::function<void()> listener) {
    return topChanged_.listen(std::move(listener));
  }

 private:
  void refresh();  // what an opaque screen covers isn't drawn

  Node* layer_;
  Node* notices_;
  Subscription resized_;
  Signal<> topChanged_;
};

ViewStack& views();
void setViews(ViewStack* stack);  // by the application, while it runs

template <class View, class... Args>
View& openView(Args&&... args) {
  return static_cast<View&>(views().open(std::make_unique<View>(std::forward<Args>(args)...)));
}
