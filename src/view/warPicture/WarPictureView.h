#pragma once

#include "service/Requests.h"
#include "view/template/RoadView.h"

// The eight war pictures, of which one can be opened.
class WarPictureView : public RoadView {
 public:
  WarPictureView();

 private:
  void showChosen() override;
  void show();
  void open();

  int open_ = 0;  // the picture that was open when last shown
  PendingReply request_;
  Subscription changed_;
};
