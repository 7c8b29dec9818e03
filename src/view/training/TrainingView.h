#pragma once

#include "rules/Ids.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// Trains tanks over time in a number of slots, and reforms them.
class TrainingView : public BaseView {
 public:
  TrainingView();

  void lookAt(TankId tank) override;

  // For a task that asks for rapid trainings: the tank that can have one, or how one comes to it.
  void leadToRapid();
  void leadToReform(TankId tank);

 private:
  void show();
  void select(TankId tank);
  void scrollToSelected();
  void showMiddle();
  void showWhetherReady();
  void showProgress();
  void tick();
  void choose(int option);
  void begin();
  void stop();
  void trainRapidly();
  void reform();
  void changeSlot(int slot);
  void page(int way);
  void showArrows();
  void tellOfExp(int option);

  std::vector<TankId> tanks_;
  TankId selected_{};
  int option_ = 0;
  bool reforming_ = false;  // the rules of reform are shown
  ScrollView& slotScroll_;
  std::unique_ptr<ListView> tankList_, slotList_;
  PendingReply request_;
  Subscription following_, paging_, scrolled_;
};
