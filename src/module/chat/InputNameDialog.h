#pragma once

#include "engine/TextField.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Asks for the name of a player to chat with in private.
class InputNameDialog : public BaseDialog {
 public:
  explicit InputNameDialog(std::function<void(const std::string& name)> chosen);

 private:
  void choose();

  std::function<void(const std::string&)> chosen_;
  TextField& name_;
  PendingReply meeting_;
};
