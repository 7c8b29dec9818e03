#pragma once

#include "rules/daily/Tasks.h"
#include "view/BaseItem.h"

// One task: what is to be done, what it pays, and the way there or the claim.
class TaskCell : public BaseItem {
 public:
  static constexpr Size size{837, 150};
  TaskCell(const OfferedTask& task, std::function<void()> claim);
};
