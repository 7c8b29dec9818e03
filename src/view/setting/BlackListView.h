#pragma once

#include "rules/talk/Chat.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/common/EmptyNote.h"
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
  EmptyNote& empty_ = find("Panel_1").make<EmptyNote>(Vec2{262, 237});
  Subscription changed_;
  PendingReply request_;
};
