#pragma once

#include "rules/Ids.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// All that advancing a tank will bring, level by level.
class PreView : public BaseView {
 public:
  explicit PreView(TankId tank);

  void fit() override;

 private:
  std::unique_ptr<ListView> list_;
};
