#pragma once

#include "view/BaseView.h"

// Shows logged warnings in development builds: a phone has no console.
class Debugger : public BaseDialog {
 public:
  Debugger();
  void show(std::string messages);  // long texts show their end
};

// Opens it as soon as there is something new. Called in every frame.
void showWarnings();
