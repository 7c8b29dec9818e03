#pragma once

#include "view/BaseItem.h"

// The enemy officer speaks when the player reaches him, until a tap sends him away. The rest of the
// screen stays usable.
class SpeakDialog : public BaseItem {
 public:
  SpeakDialog();
  void fit(Size screen);  // places it in its corner of the screen
};
