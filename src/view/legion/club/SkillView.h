#pragma once

#include "service/Requests.h"
#include "view/template/FigureView.h"
#include "widget/Repeater.h"

// What the legion teaches: four skills around the leading tank.
class SkillView : public FigureView {
 public:
  SkillView();
  void choose(int skill);

 private:
  void show();
  void learn();

  size_t chosen_ = 0;
  PendingReply request_;
  Repeater learning_{redButton(figure(), "学习", {}).find<Button>("Button_1"), [this] { learn(); }};
  Subscription changed_;
};
