#pragma once

#include "view/BaseView.h"
#include "view/main/BroadcastView.h"
#include "view/main/CityView.h"
#include "widget/CountingNumber.h"

// The town, and over it the commander's own state and the way into every feature.
class MainView : public BaseView {
 public:
  MainView();

  void back() override;
  void fit() override;
  void setTop(bool top) override;
  void resumed() override { showState(); }

 private:
  void openEntries();
  void showState();
  void showCommander();
  void showNextFeature();
  void fold();

  CityView city_;
  BroadcastView& news_;
  CountingNumber silver_{find<Text>("silverTxt")}, diamonds_{find<Text>("diamondTxt")};
  bool folded_ = false;
  Subscription folding_;
  Subscription changed_, energyClock_;
};
