#pragma once

#include "rules/Ids.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

class TankInfoList;

// Looks after one tank at a time: the fielded ones first, then the others.
class GarageView : public BaseView {
 public:
  GarageView();

  // The first one that holds a piece, if any does.
  Node& wornSlot();

  void lookAt(TankId tank) override;

 private:
  void showTanks();
  bool isWaiting(TankId tank) const;
  void select(TankId tank);
  void showTank();
  void showEquipment();
  void equipBest();
  void suggestPiece();
  void changeTank();

  TankInfoList* info_;
  BaseItem* skills_;
  std::vector<TankId> tanks_;
  size_t fielded_ = 0;  // number of tanks in the field, which come first
  TankId selected_{}, toReplace_{};
  std::array<Node*, 4> slotDots_{};
  Node *bestDot_ = nullptr, *changeDot_ = nullptr;
  std::unique_ptr<ListView> list_;
  PendingReply request_;
  Subscription changed_;
};
