#pragma once

#include "rules/campaign/Checkpoint.h"
#include "view/BaseView.h"

// What a checkpoint can give.
class CheckpointAwardDialog : public BaseDialog {
 public:
  explicit CheckpointAwardDialog(const Checkpoint& checkpoint);
};
