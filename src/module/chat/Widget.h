#pragma once

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "module/chat/Model.h"
#include "view/BaseItem.h"

// The strip in the city with what was said last; it opens the chat. Below its upper left corner.
class ChatWidget : public Node {
 public:
  static constexpr Size size{400, 62};  // at most

  ChatWidget();

 private:
  void show();

  std::shared_ptr<ChatModel> model_ = chatModel();
  ImageView& strip_;
  Text& line_;
  Subscription changed_, read_;
};
