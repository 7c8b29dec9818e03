#pragma once

#include "view/BaseView.h"

// The player's account corner.
class SettingDialog : public BaseDialog {
 public:
  SettingDialog();

 private:
  void show();
  void showSounds();
  void changeDistrict();

  Subscription changed_;
};
