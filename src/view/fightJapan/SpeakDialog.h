#pragma once

#include "view/BaseItem.h"

// The enemy officer speaks when the player reaches him. The screen below stays usable.
class SpeakDialog : public BaseItem {
 public:
  SpeakDialog();
  void fit(Size screen);  // places it in its corner of the screen
};
