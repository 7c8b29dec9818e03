#pragma once

#include "rules/campaign/Checkpoint.h"
#include "view/BaseItem.h"

// An entry of a scene's list: a checkpoint, or the scene's reward. Its bottom left corner is its
// origin.
class CheckpointCell : public BaseItem {
 public:
  explicit CheckpointCell(const Checkpoint* checkpoint);  // null for the reward

  void show(bool chosen, bool locked);
  void onClick(std::function<void()> choose) { area_.onClick(std::move(choose)); }

  static constexpr Size size{242, 152};

 private:
  Panel& area_;
};
