#pragma once

#include "rules/campaign/Checkpoint.h"
#include "view/BaseView.h"

// The enemy of a checkpoint against the player's own formation.
class CheckpointPowerDialog : public BaseDialog {
 public:
  explicit CheckpointPowerDialog(const Checkpoint& checkpoint);
};
