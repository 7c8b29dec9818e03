#pragma once

#include "rules/Ids.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// What a set gives at each star, and what the way there costs.
class AttributeListDialog : public BaseDialog {
 public:
  explicit AttributeListDialog(SetId set);

 private:
  ListView list_;
};
