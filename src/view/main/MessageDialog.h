#pragma once

#include "rules/Notice.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Notices that arrived while the player was away, one after the other. Each is shown only once.
class MessageDialog : public BaseDialog {
 public:
  explicit MessageDialog(NoticeKind kind);

 private:
  void next();

  NoticeKind kind_;
  ModuleType leadsTo_{};
  int64_t fight_ = 0;
  Widget& watch_;
  PendingReply request_;
};
