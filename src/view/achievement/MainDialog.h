#pragma once

#include "view/BaseView.h"
#include "widget/TabHost.h"

// The sets of tanks and the catalogue of all of them, each a page.
class AchievementDialog : public BaseDialog {
 public:
  AchievementDialog();

 private:
  void showIron();

  TabHost pages_;
  Subscription changed_;
};
