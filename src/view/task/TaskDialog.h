#pragma once

#include "rules/daily/Tasks.h"
#include "service/Requests.h"
#include "view/template/ListDialog.h"

// Claims what a task pays and tells it in a line.
PendingReply claimTask(const OfferedTask& task, Requests::Refused refused = {});

// The day's tasks, and those that are done once.
class TaskDialog : public ListDialog {
 public:
  TaskDialog();

 private:
  void show(int tab);
  void claim(OfferedTask task);
  bool sendOff();

  std::vector<OfferedTask> tasks_;
  int tab_ = 0;
  const Task* claimed_ = nullptr;  // by a tap, and its row still stands
  PendingReply request_;
  Subscription following_;
};
