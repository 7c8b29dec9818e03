#pragma once

#include "engine/TextField.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/common/Draft.h"

// What an officer writes to all members.
class TextDialog : public BaseDialog {
 public:
  struct Content {
    std::string title, hint, action = "发布", text;
    size_t longest = 0;
    std::string request;  // request that is sent with the "text"
    std::string done;
  };
  explicit TextDialog(Content content);

 private:
  Content content_;
  TextField& text_;
  Draft draft_{text_};
  PendingReply request_;
};

void writeAnnouncement();
void writeToMembers();
