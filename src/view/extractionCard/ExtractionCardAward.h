#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

class ScrollView;

// The awards for many draws at the firing line.
class ExtractionCardAward : public BaseView {
 public:
  ExtractionCardAward();

  void fit() override;

 private:
  void showState();
  void showShades();
  void showNextAward();

  ScrollView& row_;
  PendingReply claim_;
  Subscription scrolled_, changed_;
};
