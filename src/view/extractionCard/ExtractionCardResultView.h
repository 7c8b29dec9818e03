#pragma once

#include <vector>

#include "engine/Sprite.h"
#include "service/ExtractionCardService.h"
#include "view/BaseView.h"

class DrawnCard;

// What a draw has brought: the cards are dealt, and turn one after the other. A tap turns all.
class ExtractionCardResultView : public BaseView {
 public:
  explicit ExtractionCardResultView(const DrawResult& result);

  void fit() override;
  void back() override;  // tells which of the new tanks is worth a training
  bool isArriving() const override { return skip_.visible(); }
  // What is new is told on the way back: it would name the tanks before their cards turn.
  bool interruptible() const override { return false; }

 private:
  void show(const DrawResult& result);
  void showTitle(const DrawResult& result);
  void deal(const DrawResult& result);
  void turnAll();
  void showPrice();

  RecruitCard card_{};
  Draw next_{};  // started by the button
  std::vector<TankId> newTanks_;
  Panel& veil_;
  ImageView& strip_;
  Node& lights_;
  Node& table_;
  Panel& skip_;
  std::vector<DrawnCard*> cards_;
  Subscription playing_, changed_;
  PendingReply request_;
};
