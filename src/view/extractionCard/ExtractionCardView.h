#pragma once

#include "rules/shop/Recruitment.h"
#include "service/Requests.h"
#include "view/BaseView.h"

class Text;

// The munitions base: two cards, from which tanks and materials are drawn.
class ExtractionCardView : public BaseView {
 public:
  ExtractionCardView();

  void fit() override;

 private:
  void recruitWith(RecruitCard card, Draw draw);
  void showState();
  void showWaits();
  void showFree(RecruitCard card, const char* free, const char* single, const char* time);
  void showFieldPrice(Draw draw, const char* icon, const char* amount);

  Text* priceRule_;    // beside the price in silver
  Text* silverDraws_;  // how many are left today
  PendingReply request_;
  Subscription following_;
};
