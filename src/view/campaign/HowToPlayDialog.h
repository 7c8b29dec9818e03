#pragma once

#include "engine/ScrollView.h"
#include "rules/campaign/Checkpoint.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Other players' victories over a checkpoint, to be watched.
class HowToPlayDialog : public BaseDialog {
 public:
  explicit HowToPlayDialog(const Checkpoint& checkpoint);

 private:
  void show(const Reply& reply);
  void watch(int64_t fight);

  ScrollView& list_;
  PendingReply request_;
};
