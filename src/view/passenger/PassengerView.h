#pragma once

#include "rules/garage/Crew.h"
#include "service/Requests.h"
#include "view/template/FigureView.h"
#include "view/template/StoreList.h"

// The crew of each tank, and the members in the barracks.
class PassengerView : public FigureView {
 public:
  PassengerView();

 private:
  void showTank();
  void showWaiting();
  void tapSeat(size_t seat);
  void offerSeat(PieceId member);
  void serve(PieceId member);
  void serveBest();

  StoreList waiting_{*this, "没有待命的乘员\n招募后可拖到战车上"};
  CrewSeats seats_{};
  PendingReply request_;
  Subscription changed_;
};
