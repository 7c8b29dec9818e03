#pragma once

#include "engine/TextField.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Asks for a player to chat with in private: by name, or one of those talked to lately.
class InputNameDialog : public BaseDialog {
 public:
  InputNameDialog(const std::vector<std::string>& known,
                  std::function<void(const std::string& name)> chosen);

 private:
  void choose();

  std::function<void(const std::string&)> chosen_;
  TextField& name_;
  PendingReply meeting_;
};
