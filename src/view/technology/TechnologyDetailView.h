#pragma once

#include <vector>

#include "engine/Sprite.h"
#include "rules/garage/Technology.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/Repeater.h"

// The technologies of a template, one at a time.
class TechnologyDetailView : public BaseView {
 public:
  explicit TechnologyDetailView(int group);

  float messageDepth() const override { return 20; }  // its title stands at the left

 private:
  void show();
  void showStep(const ResearchState& state);
  void turn(int by);
  void improve();
  void cheer();

  std::vector<const Technology*> technologies_;
  size_t shown_ = 0;
  LoadingBar* progress_;
  Text *level_, *later_;
  PendingReply request_;
  Repeater research_{find<Widget>("upgradeBtn"), [this] { improve(); }};
  Subscription changed_, cheer_;
};
