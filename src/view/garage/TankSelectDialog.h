#pragma once

#include "rules/Ids.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// Picks a tank.
class TankSelectDialog : public BaseDialog {
 public:
  // The title is a picture; `action` stands on the button of each tank.
  TankSelectDialog(std::string_view title, std::string_view action, std::vector<TankId> tanks,
                   std::function<void(TankId)> picked);

 private:
  std::vector<TankId> tanks_;
  std::unique_ptr<ListView> list_;
};
