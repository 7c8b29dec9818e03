#pragma once

#include "engine/Text.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/operatingActivities/EventParts.h"

// The firing range: the sight plays over eight prizes, and a shot hits one of them.
class GunnerTrainDialog : public BaseDialog {
 public:
  GunnerTrainDialog();
  void resumed() override;

 private:
  void show();
  void aim();
  void fire();
  void hit(int location, const AwardList& award);

  PendingReply request_;
  Text& rule_ = find("container").make<Text>();   // instructions for the player
  Text& shots_ = find("container").make<Text>();  // how many are left, and their price
  Subscription following_;
  Subscription aiming_;
  Subscription flying_;  // until then there is no other shot
  bool isAiming_ = false;
};
