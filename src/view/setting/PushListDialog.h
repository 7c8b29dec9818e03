#pragma once

#include "view/template/ListDialog.h"

// Which reminders the player wants.
class PushListDialog : public ListDialog {
 public:
  PushListDialog();
};
