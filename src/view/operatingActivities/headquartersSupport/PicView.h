#pragma once

#include "view/BaseItem.h"

// The convoy that brings what headquarters sends.
class PicView : public BaseItem {
 public:
  PicView() : BaseItem("view/operatingActivities/headquartersSupport/PicView") {}
};
