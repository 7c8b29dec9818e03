#pragma once

#include <optional>

#include "rules/daily/Tasks.h"
#include "view/BaseItem.h"
#include "widget/Repeater.h"

// One task: what is to be done, what it pays, and the way there or the claim.
class TaskCell : public BaseItem {
 public:
  static constexpr Size size{837, 150};
  // Held, it goes on with the other tasks that are done.
  TaskCell(const OfferedTask& task, std::function<void()> claim);

  // Lets what the claimed task has paid fly off.
  void payOut(const AwardEntry& award);

 private:
  std::optional<Repeater> claiming_;
};
