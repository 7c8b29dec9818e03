#pragma once

#include "module/chat/Model.h"
#include "view/BaseItem.h"

class Panel;
class Text;

// The strip in the city with what was said last; it opens the chat. Around the middle of its left
// end.
class ChatWidget : public Node {
 public:
  ChatWidget();

 private:
  void show();

  std::shared_ptr<ChatModel> model_ = chatModel();
  Panel* window_;
  Text *line_, *dots_;
  Subscription changed_;
};
