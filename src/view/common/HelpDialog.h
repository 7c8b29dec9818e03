#pragma once

#include <string>

#include "view/BaseView.h"

// The rules of a feature.
class HelpDialog : public BaseDialog {
 public:
  HelpDialog(const std::string& title, const std::string& content);
};

void openHelp(int id);  // a row of `module_rules`
