#pragma once

#include <string>

#include "view/template/HubView.h"

// What the legion's members do together every day, in the order of `legion_open_gongneng`.
class ClubMenu : public HubView {
 public:
  ClubMenu();

 private:
  void show();

  Subscription changed_, userChanged_;
};

// Names what the player can do there now, as its red dots do.
std::string clubTasks();
