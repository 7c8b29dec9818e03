#pragma once

#include "engine/Subscription.h"
#include "rules/Ids.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// Picks a tank.
class TankSelectDialog : public BaseDialog {
 public:
  // The title is a picture; `action` stands on the button of each tank. `dress` adds to its row
  // what a battle mode has to tell of it.
  TankSelectDialog(std::string_view title, std::string_view action, std::vector<TankId> tanks,
                   std::function<void(TankId)> picked,
                   std::function<void(Node& row, TankId tank)> dress = {});

 private:
  std::vector<TankId> tanks_;
  std::unique_ptr<ListView> list_;
  Subscription changed_;
};
