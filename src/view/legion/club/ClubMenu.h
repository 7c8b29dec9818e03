#pragma once

#include "view/template/HubView.h"

// What the legion's members do together every day, in the order of `legion_open_gongneng`.
class ClubMenu : public HubView {
 public:
  ClubMenu();

 private:
  void show();

  Subscription changed_, userChanged_;
};
