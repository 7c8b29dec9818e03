#pragma once

#include "rules/Ids.h"
#include "view/BaseView.h"

// Describes a crew member.
class PassengerTip : public BaseDialog {
 public:
  explicit PassengerTip(CrewId member, bool fragment = false);
};
