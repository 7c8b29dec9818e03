#include "view/common/followTime.h"

#include "engine/Ticker.h"
#include "engine/Touch.h"
#include "manager/Game.h"
#include "view/BaseView.h"
#include "widget/ViewStack.h"

Subscription followTime(std::function<void()> show, std::function<void()> count) {
  struct Following {
    Subscription changed, passing, counting;
  };
  auto following = std::make_shared<Following>();
  following->passing = ticker().every(10, [show] {
    if (!touches().isHeld()) show();
  });
  following->changed = user().onChange(std::move(show));
  if (count) following->counting = ticker().every(1, std::move(count));
  return Subscription(std::move(following));
}

Subscription followOthers(const BaseView& screen, std::function<void()> load) {
  return ticker().every(30, [&screen, load = std::move(load)] {
    if (views().top() == &screen) load();
  });
}
