#pragma once

#include "view/BaseView.h"

// Shows what the game has warned of, in development builds: on a phone nobody reads the log.
class Debugger : public BaseDialog {
 public:
  Debugger();
  void show(std::string messages);  // the end of what doesn't fit
};

// Opens it as soon as there is something new. Called in every frame.
void showWarnings();
