#pragma once

#include "view/BaseView.h"

struct ExpeditionChest;

// What a chest holds, as far as anybody knows beforehand.
class ChestInfoDialog1 : public BaseDialog {
 public:
  explicit ChestInfoDialog1(const ExpeditionChest& chest);
};
