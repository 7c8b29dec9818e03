#pragma once

#include "module/chat/Model.h"
#include "view/BaseItem.h"

class Text;

// The strip in the city with what was said last; it opens the chat. Around the middle of its left
// end.
class ChatWidget : public Node {
 public:
  ChatWidget();

 private:
  void show();

  std::shared_ptr<ChatModel> model_ = chatModel();
  Text* line_;
  Subscription changed_;
};
