#pragma once

#include "service/Requests.h"
#include "view/template/FigureView.h"

// What the legion teaches: four skills around the leading tank.
class SkillView : public FigureView {
 public:
  SkillView();

 private:
  void show();

  size_t chosen_ = 0;
  PendingReply request_;
  Subscription changed_;
};
