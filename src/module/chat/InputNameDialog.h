#pragma once

#include "engine/TextField.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Asks whom the player wants to talk to alone.
class InputNameDialog : public BaseDialog {
 public:
  explicit InputNameDialog(std::function<void(const std::string& name)> chosen);

 private:
  void choose();

  std::function<void(const std::string&)> chosen_;
  TextField& name_;
  PendingReply meeting_;
};
