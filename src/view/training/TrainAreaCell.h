#pragma once

#include "rules/garage/Training.h"
#include "view/BaseItem.h"

// One training slot: with its tank, free or still closed.
class TrainAreaCell : public BaseItem {
 public:
  static constexpr Size cell{230, 230};
  static constexpr Vec2 origin{9, 5};

  explicit TrainAreaCell(const TrainingSlot* slot);  // null: closed

  // Asks for an upgrade, or for opening the slot.
  void onUpgrade(std::function<void()> handler) {
    find<Button>("upgradeBtn").onClick(std::move(handler));
  }
  // It opens after the one before it: grey, but a tap tells why.
  void awaitOthers() { find<Button>("upgradeBtn").setBright(false); }
  void onClick(std::function<void()> handler) {
    find<Widget>("bgQuality").onClick(std::move(handler));
  }

 private:
  Subscription following_;
};
