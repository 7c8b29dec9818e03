#pragma once

#include "rules/campaign/Campaign.h"
#include "view/BaseItem.h"

// Another player's victory, with a button to watch it. Its bottom left corner is its origin.
class HowToPlayItem : public BaseItem {
 public:
  HowToPlayItem(const Walkthrough& walkthrough, std::function<void()> watch);

  static constexpr Size size{503, 104};
};
