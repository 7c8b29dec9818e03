#pragma once

#include "rules/garage/Armament.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// The armament of a place of the formation.
class TechnologyDetailNewView : public BaseView {
 public:
  explicit TechnologyDetailNewView(ArmamentKind kind);

 private:
  void show();
  void showGauges();
  void showPrices();
  void showSlot();
  void turn();
  void choose(int mode);
  void place(int slot);
  void arm();
  void replace();

  ArmamentKind kind_;
  int mode_ = 1, count_ = 10;
  PendingReply request_;
  Subscription changed_;
};
