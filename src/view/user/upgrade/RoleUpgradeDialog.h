#pragma once

#include "rules/AwardEntry.h"
#include "rules/Commander.h"
#include "view/BaseView.h"
#include "view/battle/Spray.h"

// Tells the commander what a rise has brought, and which feature opens next.
class RoleUpgradeDialog : public BaseDialog {
 public:
  explicit RoleUpgradeDialog(const Commander& before);

  void fit() override;
  void back() override;

 private:
  void goOn();
  void showNextFeature();
  void arrive(float seconds);

  AwardList awards_;  // of the new levels
  Panel* panels_[2];  // one behind the content, one in front of it
  Text* level_;
  Spray& sparks_;
  Subscription arriving_;
};
