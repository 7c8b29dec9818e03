#pragma once

#include "rules/Ids.h"
#include "view/BaseView.h"

// Who a crew member is.
class PassengerTip : public BaseDialog {
 public:
  explicit PassengerTip(CrewId member, bool fragment = false);
};
