#pragma once

#include "rules/modes/WarPicture.h"
#include "service/Requests.h"
#include "view/template/RoadView.h"

// The enemy troops of the open war picture: which of them to hold fast, which to exchange.
class PictureTroopsView : public RoadView {
 public:
  PictureTroopsView();

 private:
  void showChosen() override;
  RoadCard::Content contentOf(int card) const;
  void show();
  void exchange();
  void fight();

  PictureTroops troops_;  // kept on display after the picture is complete
  PendingReply request_;
  Subscription changed_;
};
