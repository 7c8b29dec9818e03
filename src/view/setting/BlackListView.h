#pragma once

#include "engine/Text.h"
#include "rules/talk/Chat.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// The blocked players, each with a button to unblock them.
class BlackListView : public BaseDialog {
 public:
  BlackListView();

 private:
  void show();
  std::unique_ptr<Node> makeRow(int row);

  std::vector<std::pair<PlayerId, Blacklist::Blocked>> players_;
  ListView list_;
  Text& empty_ = find<Text>("isBlackList");
  Subscription changed_;
  PendingReply request_;
};
