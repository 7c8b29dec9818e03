#pragma once

#include <functional>

#include "view/BaseItem.h"

// The way into the game: the account and the district that will play, and the button that enters.
class EnterGameCell : public BaseItem {
 public:
  explicit EnterGameCell(std::function<void()> changeAccount);

 private:
  void show();

  Subscription changed_;
};
