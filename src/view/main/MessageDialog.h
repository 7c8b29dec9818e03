#pragma once

#include "rules/Notice.h"
#include "view/BaseView.h"

// What happened meanwhile, one notice after the other. What was shown is settled.
class MessageDialog : public BaseDialog {
 public:
  explicit MessageDialog(NoticeKind kind);

 private:
  void next();

  NoticeKind kind_;
  ModuleType leadsTo_{};
};
