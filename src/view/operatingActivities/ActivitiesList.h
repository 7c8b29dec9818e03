#pragma once

#include <vector>

#include "view/BaseView.h"

class TimedEvent;

// The events that run now, dropping down from the main city's entry to them.
class ActivitiesList : public BaseView {
 public:
  ActivitiesList();

  bool opaque() const override { return false; }
  void fit() override;

 private:
  void showEvents();
  void build();

  std::vector<const TimedEvent*> shown_;
  Node* list_;
  Subscription following_;
};
