#pragma once

#include "rules/Ids.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// Picks one of the tanks that aren't in the field.
class TankSelectDialog : public BaseDialog {
 public:
  explicit TankSelectDialog(std::function<void(TankId)> picked);

 private:
  std::vector<TankId> tanks_;
  std::unique_ptr<ListView> list_;
};
