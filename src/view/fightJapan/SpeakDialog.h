#pragma once

#include "view/BaseItem.h"

// The enemy's officer greets who has come as far as him. The screen below stays usable.
class SpeakDialog : public BaseItem {
 public:
  SpeakDialog();
  void fit(Size screen);  // into its corner
};
