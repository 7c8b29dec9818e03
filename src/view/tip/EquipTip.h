#pragma once

#include <optional>

#include "rules/EquipKind.h"
#include "view/BaseView.h"

// What a piece of equipment is, and the suit it belongs to.
class EquipTip : public BaseDialog {
 public:
  // The amount of its attribute is that of a new piece, unless told otherwise.
  explicit EquipTip(EquipId equip, std::optional<int64_t> amount = {});

 private:
  void showSuit(const EquipSuit& suit);
  void hideSuit();
};
