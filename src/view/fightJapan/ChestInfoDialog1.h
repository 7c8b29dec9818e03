#pragma once

#include "view/BaseView.h"

struct ExpeditionChest;

// What a chest may hold, before it is opened.
class ChestInfoDialog1 : public BaseDialog {
 public:
  explicit ChestInfoDialog1(const ExpeditionChest& chest);
};
