#pragma once

#include "engine/ScrollView.h"
#include "engine/TextField.h"
#include "module/chat/Model.h"
#include "view/BaseView.h"
#include "view/common/Draft.h"

// The chat on its three channels.
class ChatView : public BaseView {
 public:
  explicit ChatView(std::string partner = {});

  // The private channel with this player.
  void talkTo(const std::string& partner);

  float messageDepth() const override { return 20; }  // no title stands there

 private:
  void choose(Channel channel);
  void choosePrivate();
  void askPartner();
  void showLines();
  void send();

  std::shared_ptr<ChatModel> model_ = chatModel();
  Channel channel_ = Channel::World;
  ScrollView& lines_;
  TextField& input_;
  Draft draft_{input_};
  Subscription changed_, blocked_, released_;
  PendingReply sending_, watching_;
};

// Opens the chat over any screen; if it already lies on top, switches that one.
void openPrivateChat(const std::string& partner);
