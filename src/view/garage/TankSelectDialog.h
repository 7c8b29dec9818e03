#pragma once

#include "rules/Ids.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// Picks a tank.
class TankSelectDialog : public BaseDialog {
 public:
  TankSelectDialog(std::vector<TankId> tanks, std::function<void(TankId)> picked);

 private:
  std::vector<TankId> tanks_;
  std::unique_ptr<ListView> list_;
};
