#pragma once

#include "rules/Notice.h"
#include "view/BaseView.h"

// Notices that arrived while the player was away, one after the other. Each is shown only once.
class MessageDialog : public BaseDialog {
 public:
  explicit MessageDialog(NoticeKind kind);

 private:
  void next();

  NoticeKind kind_;
  ModuleType leadsTo_{};
};
