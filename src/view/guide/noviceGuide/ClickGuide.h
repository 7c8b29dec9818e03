#pragma once

#include <array>
#include <memory>

#include "engine/Subscription.h"
#include "view/BaseItem.h"

class Panel;

// Points at a control of the screen below, which then takes the tap itself.
class ClickGuide : public BaseItem {
 public:
  struct Prompt {
    Node* target = nullptr;  // null: the whole screen
    int arrow = 0;           // see GuideLine
    bool isOffer = false;    // the player may also use the rest of the screen
  };
  explicit ClickGuide(const Prompt& prompt);

  void follow(float seconds);  // puts the ring where the target is now

 private:
  Prompt prompt_;
  std::weak_ptr<void> target_;      // its life: a list removes rows that are scrolled out of sight
  std::array<Panel*, 4> around_{};  // block touches on all other controls
  ImageView* ring_;
  float time_ = 0, nudge_ = 0;  // `nudge_`: a tap beside the target makes the ring jump
  Subscription frame_;
};
