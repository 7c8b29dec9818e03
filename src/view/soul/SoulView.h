#pragma once

#include "service/Requests.h"
#include "view/template/FigureView.h"
#include "view/template/StoreList.h"
#include "widget/Repeater.h"

// The war souls of each tank.
class SoulView : public FigureView {
 public:
  SoulView();

 private:
  void showTank();
  void showSlot();
  void showStore();
  void raise();
  void mountBest();

  StoreList store_{*this, "没有备用军魂\n挑战军魂之路可获得"};
  TankId shown_{};
  size_t slot_ = 0;
  PendingReply request_;
  Repeater raising_{redButton(figure(), "升级", {}).find<Button>("Button_1"), [this] { raise(); }};
  Subscription changed_;
};
